/*
 * Makes, checks and applies backups against the real stores and `localStorage`, then compares what
 * both hold. The account has to exist before the stores are imported, and storage is emptied
 * before each test. Applying is tried for what it takes over, what it refuses and what it puts
 * back when it can't finish.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { ColdStore } from '@/core/stores/ColdStore'
import { $store } from '@/core/stores/preferences'
import { applyBackup, bringsPrograms } from './applyBackup'
import { makeBackup, validateBackupRecord } from './preferencesBackup'

// Hoisted above the imports, because the account is read as modules load. The avatar's host
// matters too: it makes pictures from media.example count as the person's own.
vi.hoisted(() => {
  localStorage.setItem('account', JSON.stringify({ id: 'amy', token: 'secret', avatarUrl: 'https://media.example/amy.webp' }))
  vi.stubGlobal('fetch', async () => new Response('{}'))
})

/**
 * Its token has the same text as the account's, so one pattern finds either of them in a backup.
 */
const plugin = { id: 'p1', active: true, name: 'Echo', version: '1', author: 'amy', token: 'secret', configData: { key: 'of another service' }, ast: [[8]] }
const about = { name: 'Mine', createdAt: '2026-01-02T03:04:05.678Z', updatedAt: null }

beforeEach(() => {
  localStorage.clear()
  vi.restoreAllMocks()
})

it('takes along neither the credentials of plugins nor their settings, and takes its own files', () => {
  ColdStore.set('plugins', [plugin])
  const backup = makeBackup(about)
  expect(JSON.stringify(backup)).not.toMatch(/secret|another service/)
  // Going through JSON gives the check what a real file would hold, without properties that are
  // undefined.
  expect(() => validateBackupRecord(JSON.parse(JSON.stringify(backup)))).not.toThrow()
})

// From the fourth row on, most records mend what an earlier one lacked, so that the check named in
// the row is the one reached. `toThrow` with a string accepts any message that contains it.
it.each([
  ['not an object', []],
  ['Unnecessary properties exist', { ...about, more: 1 }],
  ['Missing required prop: name', { ...about, name: '' }],
  ['Missing required prop: orvaneVersion', about],
  ['createdAt is falsy or not Date', { ...about, orvaneVersion: '1', createdAt: 'yesterday' }],
  ['updatedAt is not Date', { ...about, orvaneVersion: '1', updatedAt: 'today' }],
  ['updatedAt is not null', { ...about, orvaneVersion: '1', updatedAt: undefined }],
  ['Missing required prop: settings', { ...about, orvaneVersion: '1' }],
  ['Invalid prop: settings', { ...about, orvaneVersion: '1', settings: [] }],
])('says of a file: %s', (message, record) => expect(() => validateBackupRecord(record)).toThrow(message))

it('tells of programs that this device doesn\'t know', () => {
  const button = (script: string) => ({ name: 'button', id: script, data: { label: 'Play', script } })
  $store.set('widgets', [button('mine')])
  // The memo has no program and so doesn't count; the button's program is known by its text, which
  // the store already has.
  const widgets = [{ name: 'memo', id: 'm', data: {} }, button('mine')]
  expect(bringsPrograms({ hot: { widgets } })).toBe(false)
  expect(bringsPrograms({ hot: { widgets: [...widgets, button('theirs')] } })).toBe(true)
})

describe('applying', () => {
  it('sets what the backup has, and leaves the rest', () => {
    localStorage.setItem('fontSize', '2')
    ColdStore.set('mediaVolume', 0.7)
    $store.set('nsfw', 'force')
    expect(applyBackup({ hot: { animation: false, menu: ['search', null] as string[] }, wallpaper: '' })).toBe(true)
    expect([$store.state.animation, $store.state.menu, $store.state.nsfw, ColdStore.get('mediaVolume')]).toEqual([false, ['search'], 'force', 0.7])
    // Missing keys differ by kind: `nsfw` and `mediaVolume` stay as they were, but an absent text
    // such as `fontSize` is removed. The wallpaper's empty text is kept, and the null in the menu
    // is dropped before the check for texts.
    expect([localStorage.getItem('fontSize'), localStorage.getItem('wallpaper')]).toEqual([null, ''])
  })

  // The right host isn't enough: the last two addresses are on hosts of the person's own files,
  // but pass on another address in their query.
  it.each([
    [`${location.origin}/files/sea.webp`, true],
    ['https://media.example/sea.webp', true],
    ['https://evil.example/who-starts.webp', false],
    ['https://media.example/proxy?url=https://evil.example/who-starts.webp', false],
    [`${location.origin}/proxy/sea.webp?url=https://evil.example/who-starts.webp`, false],
  ])('takes the wallpaper %s only from where own files are', (wallpaper, isTaken) => {
    localStorage.setItem('wallpaper', '/files/wood.webp')
    applyBackup({ wallpaper })
    // A refused wallpaper raises no error; the present one simply stays.
    expect(localStorage.getItem('wallpaper')).toBe(isTaken ? wallpaper : '/files/wood.webp')
  })

  it('keeps what a plugin knows on this device, and other people\'s, and leaves those from elsewhere switched off', () => {
    const ofBob = { ...plugin, id: 'p2', installerId: 'bob' }
    ColdStore.set('plugins', [plugin])
    const { settings } = makeBackup(about)
    // Bob's plugin is added after the backup was made, so it can only survive by being kept from
    // the device.
    ColdStore.set('plugins', [plugin, ofBob])
    // The same id with another `ast` is not the same plugin, so it gets neither the token nor the
    // settings known here.
    const stranger = { ...plugin, ast: [[9, true]], token: 'theirs' }
    applyBackup({ cold: { plugins: [...settings.cold!.plugins!, stranger] } })
    // The backup's plugins come first, then those of other people. `toEqual` passes over undefined
    // properties, so the first may have gained an undefined `installerId` and still match.
    expect(ColdStore.get('plugins')).toEqual([plugin, { ...stranger, installerId: 'amy', active: false, token: null, configData: {} }, ofBob])
  })

  it.each([
    { hot: { animation: 'yes' } },
    { hot: { statusbars: [{ id: 'a', type: 'virus', props: {} }] } },
    { hot: { widgets: [{ name: 'memo' }] } },
    { cold: { lightTheme: { id: 'x' } } },
    { cold: { sound_note: { type: 1, volume: 1 } } },
    { cold: { plugins: [{}] } },
    { wallpaper: 1 },
  ])('refuses %j whole', (wrong) => {
    const before = { ...localStorage }
    // A row with its own `cold` replaces this one; in the other rows the valid volume must not be
    // stored either.
    expect(() => applyBackup({ cold: { mediaVolume: 0.1 }, ...wrong } as object)).toThrow(TypeError)
    expect({ ...localStorage }).toEqual(before)
  })

  it('leaves the device as it was when there is no room', () => {
    vi.spyOn(console, 'warn').mockReturnValue()
    ColdStore.set('mediaVolume', 0.7)
    $store.set('animation', true)
    const before = { ...localStorage }
    // Serializing this throws as full storage would. It sits in `hot`, which is written last, so
    // the volume and font size have already been stored and must be put back.
    const tooLarge = {
      toJSON() {
        throw new DOMException('full', 'QuotaExceededError')
      },
    }
    expect(applyBackup({ cold: { mediaVolume: 0.1 }, hot: { animation: false, tl: { src: 'home', arg: tooLarge } }, fontSize: '3' })).toBe(false)
    // The state in memory has to be unchanged as well, not just the storage.
    expect([{ ...localStorage }, $store.state.animation]).toEqual([before, true])
  })
})
