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

/** What sounds later tells of nothing new: browsers put the first sound of a window off for as long as nobody sees it. */
const patience = 3000

/** Plays what the person has chosen for this kind of event, if anything, in one of the windows that hear of it. */
export async function playSound(event: SoundEvent): Promise<void> {
  const { type, volume }: SoundSetting = ColdStore.get(`sound_${event}`)
  if (!type || type === 'None')
    return
  const audio = getSoundAudio(type)
  if (!audio.paused)
    return
  const heardOf = performance.now()
  // Only a window that begins knows that the browser lets it make a sound. The first one goes on, the others fall silent.
  const isOver = new Promise(resolve => audio.onpause = resolve)
  if (!await playSoundFile(type, volume))
    return
  const isNews = performance.now() - heardOf < patience
  await navigator.locks?.request(`sound:${type}`, { ifAvailable: true }, lock => lock && isNews ? isOver : audio.volume = 0)
}

/** Tells whether it can be heard: browsers may refuse it where nobody has touched the page. */
export async function playSoundFile(name: string, volume: number): Promise<boolean> {
  return ColdStore.get('sound_masterVolume') !== 0 && setSoundVolume(getSoundAudio(name), volume).play().then(() => true, () => false)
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
