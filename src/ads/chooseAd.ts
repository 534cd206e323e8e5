import type { Ad } from '@/core/api/records/instance'

/** What a slot needs of an ad. One that the staff is just writing has no id yet. */
export interface ShownAd extends Omit<Ad, 'id' | 'imageUrl'> {
  id: string | null
  imageUrl: string | null
}

/**
 * Draws one of the ads of these places by their weights; square ones step in where there is none.
 * Those that weigh nothing, as muted ones do, show only when nothing else is left.
 */
export function chooseAd(ads: readonly Ad[], places: readonly string[], muted: readonly string[], random = Math.random): Ad | undefined {
  const wanted = ads.filter(({ place }) => places.includes(place))
  const candidates = (wanted.length ? wanted : ads.filter(({ place }) => place === 'square'))
    .map(ad => muted.includes(ad.id) ? { ...ad, ratio: 0 } : ad)
  const weighted = candidates.filter(({ ratio }) => ratio > 0)
  if (!weighted.length)
    return candidates[Math.floor(random() * candidates.length)]

  let left = random() * weighted.reduce((total, { ratio }) => total + ratio, 0)
  return weighted.find(({ ratio }) => (left -= ratio) <= 0)
}
