/*
 * Checks which settings make an event start playback and how loud it gets, and that each listed
 * name has its mp3 on disk.
 */
import { existsSync } from 'node:fs'
import { beforeEach, expect, it, vi } from 'vitest'
import { ColdStore } from '@/core/stores/ColdStore'
import { getSoundAudio, playSound, soundNames } from './player'

/**
 * Rejects the way browsers refuse sound on an untouched page. `playSoundFile` turns that into
 * false, so `playSound` ends there and never asks for a lock.
 */
const play = vi.fn(() => Promise.reject(new Error('The page has not been touched yet')))

beforeEach(() => {
  localStorage.clear()
  play.mockClear()
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(play)
})

it.each([
  ['the defaults', {}, 0],
  ['a chosen sound', { sound_note: { type: 'peldo/up', volume: 0.5 } }, 1],
  ['no sound', { sound_note: { type: null, volume: 1 } }, 0],
  ['silence for all', { sound_note: { type: 'peldo/up', volume: 0.5 }, sound_masterVolume: 0 }, 0],
])('plays with %s %o: %i times', (_, settings, times) => {
  for (const [name, value] of Object.entries(settings))
    ColdStore.set(name as 'sound_note', value as never)
  // Needs no await: `play` is called before `playSound` first gives up control.
  playSound('note')
  expect(play).toHaveBeenCalledTimes(times)
  // The chosen 0.5 times a master volume of 0.3, which this row leaves at its default.
  if (times)
    expect(getSoundAudio('peldo/up').volume).toBeCloseTo(0.15)
})

it('has a file for every sound', () => {
  expect(soundNames).toHaveLength(23)
  expect(soundNames.filter(name => !existsSync(`public/client-assets/sounds/${name}.mp3`))).toEqual([])
})
