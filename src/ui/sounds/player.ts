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

/** Behind other windows a timer may take a second longer: a window that has played keeps its turn until all have asked. */
const patience = 500
const turn = 2000
const pause = (time: number) => new Promise<void>(resolve => setTimeout(resolve, time))

let hasSounded = false

/** Plays what the person has chosen for this kind of event, if anything, in one of the windows that hear of it. */
export async function playSound(event: SoundEvent): Promise<void> {
  const { type, volume }: SoundSetting = ColdStore.get(`sound_${event}`)
  if (!type || type === 'None')
    return
  // Browsers have locks only where the connection is safe.
  if (!navigator.locks)
    return void playSoundFile(type, volume)
  // Browsers may refuse sound to a window that nobody has touched, and put it off in one that nobody sees: others come first.
  if (!hasSounded && (document.hidden || !navigator.userActivation.hasBeenActive))
    await pause(patience)
  const asked = performance.now()
  await navigator.locks.request(`sound:${type}`, async () => {
    // Whoever has to wait longer comes after a window that has played it.
    if (performance.now() - asked < patience && await Promise.race([playSoundFile(type, volume), pause(patience)]))
      await pause(turn)
  })
}

/** Tells whether it can be heard. */
export async function playSoundFile(name: string, volume: number): Promise<boolean> {
  if (ColdStore.get('sound_masterVolume') === 0)
    return false
  const isHeard = await setSoundVolume(getSoundAudio(name), volume).play().then(() => true, () => false)
  hasSounded ||= isHeard
  return isHeard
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
