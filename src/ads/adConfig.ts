import { buildSettings } from '@/core/buildSettings'

/** What the network is told of an ad. */
export interface AdConfig {
  adClient: string
  adSlot: string
  adFormat?: string
  adLayoutKey?: string
  /** of an ad of a fixed size */
  width?: number
  height?: number
}

export const usualAd: AdConfig = {
  adClient: buildSettings.adClient,
  adSlot: buildSettings.adSlot,
  adFormat: 'fluid',
  adLayoutKey: buildSettings.adLayoutKey,
}
