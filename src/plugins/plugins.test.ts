/*
 * Runs small plugin programs and checks what they can do to the client. Most tests install a
 * program through `start`, then call the handler it has left in one of the shared hook lists, or
 * look at what reached the console or the window. Others call `readPlugin`, `settingsForm` or
 * `fitted` directly. The hook lists outlive a test, so they are emptied after each one.
 */
import type { UserLite } from '@/core/api/records/user'
import type { InstalledPlugin } from '@/core/stores/ColdStore'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { noteFixture } from '@/notes/card/noteFixture'
import { fitted } from './fitted'
import { noteActions, notePostInterruptors, noteViewInterruptors, userActions } from './pluginHooks'
import { pluginInterpreters } from './pluginInterpreters'
import { readPlugin } from './readPlugin'
import { settingsForm } from './settingsForm'
import { install } from './startPlugin'

const header = '### { name: "Tester"; version: 1; author: "Amy" }\n'
/**
 * The changes are laid over what `readPlugin` gives, so a test can set fields such as `configData`
 * that its program doesn't state.
 */
const start = (program: string, changes: Partial<InstalledPlugin> = {}) => install({ ...readPlugin(header + program), ...changes })

beforeEach(() => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

afterEach(() => {
  // Emptied in place, because the code that registers hooks holds the same arrays.
  for (const list of [noteActions, notePostInterruptors, noteViewInterruptors, userActions])
    list.length = 0
  vi.useRealTimers()
})

describe('a note that is about to be posted', () => {
  // Each row holds a name, the body of the interruptor and the expected result. Undefined stands
  // for the body as it was.
  it.each([
    ['is changed', 'body.text <- "b" body', { text: 'b', visibility: 'public' }],
    ['has no fields that nobody set', '{ keys: Obj:keys(body) }', { keys: ['text', 'visibility'] }],
    ['stays after a failure', 'nothing', undefined],
    ['stays when there is no record', '"b"', undefined],
    ['bears no mark of an element', '{ __v_isVNode: yes, a: 1 }', { a: 1 }],
  ])('%s', async (_, program, result) => {
    await start(`Plugin:register_note_post_interruptor(@(body) { ${program} })`)
    // `replyId` is there but undefined, and the second row shows that a script doesn't see such a
    // key.
    const body = { text: 'a', visibility: 'public', replyId: undefined }
    expect(await notePostInterruptors[0]!.handler(body)).toEqual(result ?? body)
  })

  it('doesn\'t wait for ever', async () => {
    // Only intervals are faked, so promises go on as usual and the wait is passed by moving the
    // clock ten seconds.
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
    await start('Plugin:register_note_post_interruptor(@(body) { ~ 1000000000000 {} body })')
    const body = { text: 'a' }
    const result = notePostInterruptors[0]!.handler(body)
    vi.advanceTimersByTime(10_000)
    // The very same object, not merely an equal one.
    expect(await result).toBe(body)
    for (const script of pluginInterpreters.values())
      script.abort()
  })
})

it('never gets the credential that the own account\'s record holds', async () => {
  await start('Plugin:register_user_action("x" @(user) { print(Json:stringify(user)) })')
  const amy: object = { username: 'amy', token: 'secret' }
  userActions[0]!.handler(amy as UserLite)
  // An action gives back no promise, so the test has to wait until its output appears.
  await vi.waitFor(() => expect(console.info).toHaveBeenLastCalledWith('Tester:', 'str<"{"username":"amy"}">'))
})

it('can\'t fill the memory with what its actions remember', async () => {
  // 99 hooks stay below the limit of 100, so it is the memory limit that stops the program: each
  // function remembers a list of 100,000 items.
  await expect(start('~ 99 { #list = ~ 100000 1 Plugin:register_note_action("x" @() { list }) }')).rejects.toThrow('The program holds too much.')
})

it('opens nothing but pages of the web', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  // The first address is dropped without an error, as the program goes on to open the second.
  await start('Plugin:open_url("javascript:alert(1)") Plugin:open_url("https://example.com/")')
  expect(open.mock.calls).toEqual([['https://example.com/', '_blank', 'noopener']])
})

it('reads its settings, or their defaults', async () => {
  // `constructor` is a name that each object inherits. It must not count as set in `configData`,
  // and since it has no default it comes out as null.
  const config = { a: { default: 1 }, b: { default: 2 }, constructor: {} }
  await start('Plugin:register_note_action(Json:stringify(Plugin:config) print)', { config, configData: { b: 3 } })
  // The title serves to carry the settings out of the script: `a` keeps its default 1, while `b`
  // has the stored 3 instead of 2.
  expect(noteActions.map(({ title }) => title)).toEqual(['{"a":1,"b":3,"constructor":null}'])
})

it('asks for its settings in plain fields', () => {
  const plugin = readPlugin(`### {
    name: "x"; version: 1; author: "y"
    config: {
      key: { type: "string" label: "Key" default: "a" kind: "password" autocomplete: "current-password" shown: yes }
      size: { type: "radio" options: [{ value: 1 label: "Small" style: "position: fixed" } _] }
      go: { type: "button" action: 1 }
      odd: _
    }
  }`)
  const form = settingsForm({ ...plugin, configData: { key: 'b' } })
  // Fields of unsupported or missing type are left out, and so are keys such as `kind` and
  // `style`. The stored "b" takes the place of the default "a", and the empty option still becomes
  // a record.
  expect(form).toEqual({
    key: { type: 'string', label: 'Key', default: 'b', enum: [], options: [] },
    size: { type: 'radio', enum: [], options: [{ value: 1, label: 'Small' }, { value: undefined, label: 'undefined' }] },
  })
})

it('can\'t fill the menus', async () => {
  // The hook after the hundredth throws, which ends the program and makes the installation fail.
  await expect(start('~ 1000 { Plugin:register_note_action("x" print) }')).rejects.toThrow('too much')
})

it('asks only for permissions that there are', () => {
  // An unknown name and a number are dropped without making the whole header invalid.
  const { permissions } = readPlugin('### { name: "x"; version: 1; author: "y"; permissions: ["write:notes" "read:everything" 1] }')
  expect(permissions).toEqual(['write:notes'])
})

it('shows a note as a plugin makes it, but for what a card can\'t do without', () => {
  const file = { id: 'f', type: 'image/png', url: 'https://a.example/f' }
  const before = noteFixture({ text: 'a', reactions: { '⭐': 1 }, myReaction: '⭐', files: [], poll: null, renote: noteFixture({ text: 'b' }) })
  const after = (changes: object) => fitted(before, changes)
  const emptied = { text: null, cw: 'b', reactions: {}, myReaction: null, url: null, renote: null, files: [file], emojis: [{ name: 'party', url: 'https://a.example/e' }] }
  // Null reactions become an empty record and the file gains empty `properties`. `myReaction` and
  // `url` have no rule of their own, so their null goes through.
  expect(after({ ...emptied, reactions: null })).toEqual({ ...before, ...emptied, files: [{ ...file, properties: {} }] })
  expect(after({ user: { ...before.user, id: 'x', name: 'Bob' } }).user).toEqual({ ...before.user, name: 'Bob' })
  // The decorations must be a list, so 5 leaves the former ones in place.
  expect(after({ user: { avatarDecorations: 5 } }).user).toEqual(before.user)
  // The inner note follows the same rules and is laid over the former one, so the fields not
  // mentioned remain.
  expect(after({ renote: { text: 'c' } }).renote).toEqual({ ...before.renote, text: 'c' })
  // Nothing here fits. Both files lack a needed text and are filtered out, which leaves the empty
  // list that was there before.
  expect(after({ id: 1, user: null, text: {}, reactions: 5, poll: 5, files: [{ id: 'x' }, 1], renote: 'x' })).toEqual(before)
})
