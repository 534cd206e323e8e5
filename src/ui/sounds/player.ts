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
const spread = 1000

/** Plays what the person has chosen for this kind of event, if anything, in one of the windows that hear of it. */
export function playSound(event: SoundEvent): void {
  const { type, volume }: SoundSetting = ColdStore.get(`sound_${event}`)
  if (!type || type === 'None')
    return
  // Browsers have locks only where the connection is safe.
  if (!navigator.locks)
    return playSoundFile(type, volume)
  // A window that nobody has touched would be refused, and keep the others silent.
  if (navigator.userActivation.hasBeenActive) {
    navigator.locks.request(`sound:${type}`, { ifAvailable: true }, (lock) => {
      if (lock) {
        playSoundFile(type, volume)
        return new Promise(resolve => setTimeout(resolve, spread))
      }
    })
  }
}

export function playSoundFile(name: string, volume: number): void {
  if (ColdStore.get('sound_masterVolume') === 0)
    return
  // Refused sound is no error, it's just not heard.
  setSoundVolume(getSoundAudio(name), volume).play().catch(() => {})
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
