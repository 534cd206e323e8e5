import type { World } from '../world'
import type { AdBody } from '@/core/api/endpoints/news'
import type { Ad } from '@/core/api/records/instance'
import { changeSettings } from '../settings/settings'
import { Table } from '../table'
import { addressOf, pathOf } from '../world'

export function tables() {
  return {
    ads: new Table<AdBody & { id: string }>(),
  }
}

export const sampleAds: readonly AdBody[] = [
  { place: 'square', imageUrl: '/sample/ads/bakery.svg', url: '/@theo' },
  { place: 'horizontal', imageUrl: '/sample/ads/boats.svg', url: '/gallery' },
  { place: 'horizontal-big', imageUrl: '/sample/ads/concert.svg', url: '/channels' },
].map(ad => ({ ...ad, ratio: 1, priority: 'middle', expiresAt: null, memo: null }))

/** Those of the sample world lead to the instance itself, wherever it runs. */
export function withAddresses<T extends Pick<AdBody, 'url' | 'imageUrl'>>(world: World, ad: T): T {
  return { ...ad, url: addressOf(world, ad.url), imageUrl: addressOf(world, ad.imageUrl) }
}

export function withPaths<T extends Pick<AdBody, 'url' | 'imageUrl'>>(world: World, ad: T): T {
  return { ...ad, url: pathOf(world, ad.url), imageUrl: pathOf(world, ad.imageUrl) }
}

/** Everybody learns of them. */
export function showAds(world: World) {
  changeSettings(world, { ads: [...world.db.ads].map(({ id, url, imageUrl, place, ratio }) => ({ id, url, imageUrl: imageUrl ?? '', place, ratio })) })
}

/** Time goes on after the last change: whether an ad has ended is seen when somebody asks. */
export function runningAds(world: World): Ad[] {
  const hasEnded = ({ id }: Ad) => {
    const expiresAt = world.db.ads.get(id)?.expiresAt
    return !!expiresAt && new Date(expiresAt).getTime() <= Date.now()
  }
  return world.meta.ads.filter(ad => !hasEnded(ad)).map(ad => withAddresses(world, ad))
}
