// @vitest-environment node
import type { Instance } from '.'
import { connect } from 'node:net'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { startInstance } from '.'
import { apiClient } from '../tests/apiClient'

/**
 * One instance serves all the tests in order, so people, notes and frames of earlier tests are
 * still there in later ones.
 */
let instance: Instance
let eve: ReturnType<typeof join>
let amy: ReturnType<typeof join>

/**
 * Works only once the instance has started. The result is both the person and a client that asks
 * in their name.
 */
function join(username: string) {
  const { user, credential } = instance.addUser({ username })
  return { user, credential, ...apiClient(instance, credential) }
}

beforeAll(async () => {
  instance = await startInstance()
  eve = join('eve')
  amy = join('amy')
})
afterAll(async () => {
  await instance.close()
  // Checked after all the tests, so a crash that an answer didn't show still fails the run.
  expect(instance.crashes).toEqual([])
})

/** Sends a request as it stands, and gives the first line of the answer. */
function send(text: string): Promise<string> {
  return new Promise((resolve, reject) => {
    // A bare socket sends the text untouched, whereas an HTTP client would put broken requests in
    // order or refuse to send them.
    const socket = connect(Number(new URL(instance.url).port), 'localhost')
    socket.on('data', data => resolve(String(data).split('\r\n')[0]!)).on('error', reject).end(text)
  })
}

/**
 * The closing boundary is missing, so the form breaks off in the middle of its file.
 */
const file = '--x\r\nContent-Disposition: form-data; name="file"; filename="a.txt"\r\n\r\nabc'
it.each([
  ['a form that ends within its file', 'multipart/form-data; boundary=x', file],
  ['a form without a boundary', 'multipart/form-data', file],
  ['a form without a file', 'multipart/form-data; boundary=x', '--x\r\nContent-Disposition: form-data; name="file"\r\n\r\nabc\r\n--x--\r\n'],
  ['a broken head', 'multipart/form-data; boundary=x', '--x\r\n\0\r\n\r\nabc\r\n--x--\r\n'],
  ['no file at all', 'application/json', '{}'],
])('refuses an upload that is %s', async (_what, type, body) => {
  // The body is plain ASCII, so its length in characters is also its length in bytes.
  expect(await send(`POST /api/drive/files/create HTTP/1.1\r\nHost: x\r\nAuthorization: Bearer ${eve.credential}\r\nContent-Type: ${type}\r\nContent-Length: ${body.length}\r\n\r\n${body}`))
    .toBe('HTTP/1.1 400 Bad Request')
  // Somebody else's request right afterwards shows that the instance still answers.
  expect(await amy.ask('drive/files')).toEqual([])
})

/**
 * Three levels give [[[]]]. The value is valid JSON, and only its depth is unusual.
 */
const nested = (levels: number) => JSON.parse('['.repeat(levels) + ']'.repeat(levels))
it.each([
  ['i/registry/set', { scope: ['client'], key: 'deep', value: nested(1000) }],
  ['i/update', { fields: [{ name: 1 }] }],
  ['i/update', { name: 'x'.repeat(100_000) }],
  ['notes/create', { text: 'x', visibility: 'private' }],
  ['notes/create', { poll: { choices: ['a', 'b'], expiresAt: 1e300 } }],
  ['notes/create', { poll: { choices: ['a', 'x'.repeat(100_000)] } }],
  ['notes/timeline', { untilDate: 1e300 }],
])('refuses values that would be in the way for ever: %s', async (endpoint, params) => {
  // The refusal has to be a proper API error with message, code and id, not just a failed request.
  await expect(eve.ask(endpoint, params)).rejects.toMatchObject({ message: expect.any(String), code: expect.any(String), id: expect.any(String) })
})

it('keeps a profile whole when parts of it are set to null', async () => {
  await eve.ask('i/update', { name: 'Eve', fields: [{ name: 'Site', value: 'x' }] })
  // Null means something else for each part: it clears the name, leaves the fields as they are,
  // empties the muted words and unlocks the account.
  expect(await eve.ask('i/update', { name: null, fields: null, mutedWords: null, isLocked: null }))
    .toMatchObject({ name: null, fields: [{ name: 'Site', value: 'x' }], mutedWords: [], isLocked: false })
})

it('tells nobody what happens to notes that they may not see', async () => {
  const [ben, cleo] = [join('ben'), join('cleo')]
  // Ben follows Amy and may see her note for followers. Cleo doesn't follow her, and the third
  // listener has no account.
  await ben.ask('following/create', { userId: amy.user.id })
  const { id } = instance.addNote({ by: 'amy', text: 'for friends', visibility: 'followers' })
  const heard = await Promise.all([ben, cleo, apiClient(instance)].map(async (who) => {
    const { events, send } = await who.listen('localTimeline')
    // All three ask for changes to the note by its id, whether they may see it or not.
    send('s', { id })
    return events
  }))
  // Waits until all three frames have arrived, as the reaction might otherwise come before
  // somebody listens. The count covers the whole run, so an earlier test that sends such a frame
  // would upset it.
  await vi.waitFor(() => expect(instance.frames.filter(({ type }) => type === 's')).toHaveLength(3))
  await ben.ask('notes/reactions/create', { noteId: id, reaction: '👍' })
  await amy.ask('notes/delete', { noteId: id })
  // This public note reaches everybody and marks the end: once it is there, a change that is
  // missing before it was not sent.
  const open = instance.addNote({ by: 'amy', text: 'open' })
  // Changes are shown by their kind, everything else by its type and id.
  await vi.waitFor(() => expect(heard.map(events => events.map(([type, { type: change, id }]) => change ?? [type, id])))
    .toEqual([['reacted', 'deleted', ['note', open.id]], [['note', open.id]], [['note', open.id]]]))
})

it('keeps to itself what people hide', async () => {
  const dan = join('dan')
  await dan.ask('i/update', { ffVisibility: 'private', hideOnlineStatus: true, isExplorable: false })
  // Dan is connected, so an unknown status comes from his setting and not from his absence.
  await dan.listen('main')
  await expect(eve.ask('users/following', { userId: dan.user.id })).rejects.toMatchObject({ code: 'ACCESS_DENIED' })
  // The list stays open to its owner, though Eve is refused.
  expect(await dan.ask('users/following', { userId: dan.user.id })).toEqual([])
  const shown = await eve.ask('users/show', { userId: dan.user.id })
  expect(shown).toMatchObject({ onlineStatus: 'unknown' })
  expect(shown).not.toHaveProperty('lastActiveAt')
  expect((await eve.ask('users/recommendation', { limit: 100 })).map((person: { username: string }) => person.username)).not.toContain('dan')
})

it('brings nothing of people whom somebody has blocked', async () => {
  const fay = join('fay')
  await fay.ask('blocking/create', { userId: eve.user.id })
  // The mention itself goes through. What the block has to stop is the notification and the unread
  // mark, while a direct message is refused outright.
  await eve.ask('notes/create', { text: '@fay look here' })
  await expect(eve.ask('messaging/messages/create', { userId: fay.user.id, text: 'hey' })).rejects.toMatchObject({ code: 'ACCESS_DENIED' })
  expect(await fay.ask('i/notifications')).toEqual([])
  expect(await fay.ask('i')).toMatchObject({ hasUnreadMentions: false })
})

it('goes on when somebody mutes a pattern that tries without end', async () => {
  // On a run of a's with something else behind it, this pattern tries every way of splitting the
  // run, and each further a doubles the work. Forty of them would hold up a plain matcher for
  // ages.
  await eve.ask('i/update', { mutedWords: ['/(a+)+$/'] })
  // Eve has to listen, so that the new note meets somebody with that pattern.
  await eve.listen('localTimeline')
  expect(await amy.ask('notes/create', { text: `${'a'.repeat(40)}!` })).toHaveProperty('createdNote')
})
