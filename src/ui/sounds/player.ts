import type { SoundSetting } from '@/core/stores/ColdStore'
import { ColdStore } from '@/core/stores/ColdStore'

export type SoundEvent = 'note' | 'noteMy' | 'notification' | 'chat' | 'chatBg' | 'antenna' | 'channel'

/** The files in `client-assets/sounds/`. */
export const soundNames = [
  ...['up', 'down', 'pope1', 'pope2', 'waon', 'popo', 'triple', 'poi1', 'poi2', 'pirori', 'pirori-wet', 'pirori-square-wet', 'square-pico', 'reverved', 'ryukyu', 'kick', 'snare', 'queue-jammed'].map(name => `peldo/${name}`),
  ...['1', '2', '3'].map(name => `merra/${name}`),
  ...['kick_gaba', 'kick_gaba2'].map(name => `tavoriel/${name}`),
]

const cache = new Map<string, HTMLAudioElement>()

/** How much later than the first the last window may hear of the same thing. */
const spread = 500

/** Plays what the person has chosen for this kind of event, if anything, in one of the windows that hear of it. */
export function playSound(event: SoundEvent): void {
  const { type, volume }: SoundSetting = ColdStore.get(`sound_${event}`)
  if (!type || type === 'None')
    return
  const heardOf = performance.now()
  const playInTurn = async () => {
    // Whoever has to wait so long comes after a window that has played it.
    if (performance.now() - heardOf < spread && await playSoundFile(type, volume))
      await new Promise(resolve => setTimeout(resolve, 2 * spread))
  }
  // Browsers have locks only where the connection is safe.
  void (navigator.locks ? navigator.locks.request(`sound:${type}`, playInTurn) : playInTurn())
}

/** Tells whether it can be heard: browsers refuse sound to windows that nobody has touched. */
export function playSoundFile(name: string, volume: number): Promise<boolean> {
  if (ColdStore.get('sound_masterVolume') === 0)
    return Promise.resolve(false)
  return setSoundVolume(getSoundAudio(name), volume).play().then(() => true, () => false)
}

/** One element for each name, so that the same sound never plays over itself. */
export function getSoundAudio(name: string, useCache = true) {
  const cached = useCache ? cache.get(name) : undefined
  const audio = cached ?? new Audio(`/client-assets/sounds/${name}.mp3`)
  if (useCache)
    cache.set(name, audio)
  return audio
}

export function setSoundVolume(audio: HTMLAudioElement, volume: number) {
  audio.volume = ColdStore.get('sound_masterVolume') * volume
  return audio
}
