import type { InstanceMeta } from '../api/records/instance'
import { computed, shallowReactive } from 'vue'
import { apiRequest } from '../api/request'
import { readStored, writeStored } from '../storage'
import { host } from './address'

/**
 * What the server says about itself: the copy of the last start until `refreshInstanceMeta` has its answer,
 * and empty at the very first start. Its lists are replaced, never changed in place: there may be thousands of emoji.
 */
export const $instance = shallowReactive<Partial<InstanceMeta>>(sound(readStored('instance')))

/** How the server is called on the screen. */
export const instanceName = computed(() => $instance.name || host)

/** In the order first met; null stands for emoji without a category. */
export const instanceEmojiCategories = computed(() => [
  ...new Set($instance.emojis?.map(emoji => emoji.category || null)),
])

export async function refreshInstanceMeta(): Promise<void> {
  Object.assign($instance, sound(await apiRequest('meta', { detail: false })))
  writeStored('instance', $instance)
}

/**
 * What is no record counts as missing. One broken emoji mustn't cost the search all others; there may be thousands:
 * the good ones aren't copied.
 */
function sound(meta: Partial<InstanceMeta> | null | undefined): Partial<InstanceMeta> {
  if (!meta || typeof meta !== 'object')
    return {}
  if (!meta.emojis)
    return meta
  const emojis = Array.isArray(meta.emojis) ? meta.emojis.filter(emoji => typeof emoji?.name === 'string') : []
  return { ...meta, emojis: emojis.map(emoji => areTexts(emoji.aliases) ? emoji : { ...emoji, aliases: [] }) }
}

function areTexts(list: unknown): boolean {
  return Array.isArray(list) && list.every(item => typeof item === 'string')
}
