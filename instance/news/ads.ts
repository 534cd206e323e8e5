import type { World } from '../world'
import type { AdBody } from '@/core/api/endpoints/news'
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

/** Everybody learns of those that haven't ended. */
export function showAds(world: World) {
  const isRunning = ({ expiresAt }: AdBody) => !expiresAt || new Date(expiresAt).getTime() > Date.now()
  changeSettings(world, { ads: world.db.ads.filter(isRunning).map(({ id, url, imageUrl, place, ratio }) => ({ id, url, imageUrl: imageUrl ?? '', place, ratio })) })
}
