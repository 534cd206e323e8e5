/*
 * Runs small programs through `createInterpreter`, with `fetch` replaced by a mock, and checks
 * what the `Ov:` functions send, store and open. The helper `run` gives back what a program
 * printed, and `bodies` reads the requests back from the mock. Storage and the list of popups
 * outlive a single script, so both are emptied after each test.
 */
import type { MockInstance } from 'vitest'
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { watch } from 'vue'
import { popups } from '@/core/popups/popupLayer'
import { createInterpreter } from './createInterpreter'
import { parse } from './language/parser/parse'
import '@/app/popups'

const answer = (body: unknown) => new Response(JSON.stringify(body))
let fetch: MockInstance<typeof globalThis.fetch>

beforeEach(() => {
  // Each call gets a `Response` of its own, as the body of one can be read only once.
  fetch = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => answer({ text: 'hi' }))
})

afterEach(() => {
  localStorage.clear()
  popups.value = []
})

/**
 * `options` come last and win over the defaults, so a test that brings its own `out` gets an empty
 * list back.
 */
async function run(source: string, options: Partial<Parameters<typeof createInterpreter>[0]> = {}): Promise<unknown[]> {
  const printed: unknown[] = []
  await createInterpreter({ asker: 'Your script', storageKey: 'widget', out: value => printed.push('value' in value ? value.value : null), ...options }).exec(parse(source))
  return printed
}

const bodies = () => fetch.mock.calls.map(([, request]) => JSON.parse(String(request?.body)))

it('sends sixteen requests and no more', async () => {
  // The 17th call gives null without a request, so `a = _` holds and "none" is printed.
  expect(await run('~ 17 { #a = Ov:api("notes/show" {noteId: "x"}) <: ? (a = _) "none" . a.text }')).toEqual([...Array.from({ length: 16 }).fill('hi'), 'none'])
  expect(fetch).toHaveBeenCalledTimes(16)
})

it('chooses the credential of the call, else the host\'s, else none', async () => {
  // The `i` among the parameters doesn't count as a credential: the second request goes out with
  // the host's token.
  await run('Ov:api("i" {} "own") Ov:api("i" {i: "stolen"})', { token: 'host' })
  await run('Ov:api("i" {})')
  expect(bodies().map(({ i }) => i)).toEqual(['own', 'host', null])
})

it.each(['../files/x', 'i?x', '//far.example', ''])('asks for endpoints only, and not for %j', async (name) => {
  await expect(run(`Ov:api("${name}" {})`)).rejects.toThrow('There is no endpoint')
  expect(fetch).not.toHaveBeenCalled()
})

// `SignIn` is caught because names are compared in small letters, `signin/x` because a closed name
// covers all below it. A credential of the call's own doesn't help.
it.each(['signin', 'SignIn', 'signin/x', 'request-reset-password', 'reset-password', 'signup', 'i/2fa/register', 'orauth/gen-token', 'auth/accept'])('keeps scripts from %s', async (name) => {
  await expect(run(`Ov:api("${name}" {} "own")`, { token: 'host' })).rejects.toThrow('Scripts can\'t use')
  expect(fetch).not.toHaveBeenCalled()
})

it('keeps values by host and key', async () => {
  // A function can't be stored, so `f` loads as null, like `x`, which was never saved.
  await run('Ov:save("a" [1 {b: _}]) Ov:save("f" print)')
  expect(await run('<: Json:stringify([Ov:load("a") Ov:load("f") Ov:load("x")])')).toEqual(['[[1,{"b":null}],null,null]'])
  expect(await run('<: Ov:load("a")', { storageKey: 'scratchpad' })).toEqual([null])
})

it('gives a page 64 KB', async () => {
  // The text has 30,000 characters. Under `a` it counts once, though saved twice; `b` makes it
  // 60,000, and `c` would go beyond 64 KB, so "two" is the last thing to happen.
  const fill = '#t = Arr:join(~ 3000 "0123456789") Ov:save("a" t) Ov:save("a" t) Ov:save("b" t) <: "two" Ov:save("c" t)'
  const printed: unknown[] = []
  await expect(run(fill, { storageKey: 'pages:x', out: value => printed.push(value) })).rejects.toThrow('no room')
  expect(printed).toHaveLength(1)
})

it('doesn\'t look for room each time that something is saved', async () => {
  const write = vi.spyOn(Storage.prototype, 'setItem')
  await run('~ (#i, 100) { Ov:save("k" i) }')
  expect(write.mock.calls.filter(([, text]) => text.length > 1000).length).toBeLessThan(2)
  write.mockRestore()
})

it('opens one dialog at a time, and takes them away with the script', async () => {
  const script = createInterpreter({ asker: 'Amy', storageKey: 'widget' })
  // A list starts its elements without waiting for the ones before, so both dialogs are wanted at
  // once.
  const run = script.exec(parse('[Ov:dialog("a" 1) Ov:confirm("b" "2")]'))
  await flushPromises()
  expect(popups.value.map(({ props }) => [props.asker, props.title, props.text])).toEqual([['Amy', 'a', '1']])
  script.abort()
  await run
  await vi.waitFor(() => expect(popups.value).toEqual([]))
})

it('asks whether a script that opens dialogs without end may go on', async () => {
  const titles = new Map<number, unknown>()
  const stop = watch(popups, () => {
    // Popups that were answered may still be in the list when it changes again, so their ids are
    // skipped.
    for (const { id, props, events } of popups.value.filter(({ id }) => !titles.has(id))) {
      titles.set(id, props.title)
      events.done!({ canceled: false, result: true })
      events.closed!()
    }
  })
  await run('~ 1000000 { Ov:dialog("again") } 1')
  stop()
  // Eight dialogs come through. The ninth popup, without a title, is the question; answered with
  // `true`, it ends the loop long before its million turns.
  expect([...titles.values()]).toEqual([...Array.from({ length: 8 }).fill('again'), undefined])
})
