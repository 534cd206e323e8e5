// @vitest-environment node
import type { Instance, InstanceOptions } from '.'
import { Buffer } from 'node:buffer'
import { createHash, generateKeyPairSync, sign } from 'node:crypto'
import { afterEach, expect, it, vi } from 'vitest'
import { startInstance } from '.'
import { apiClient } from '../tests/apiClient'
import { oneTimeCode } from './account/credentials'

const running: Instance[] = []
// Closes what a test has started even if that test failed. splice(0) empties the list as it hands
// the instances over, so none is closed a second time after the next test.
afterEach(() => Promise.all(running.splice(0).map(instance => instance.close())))

/**
 * Without a port in the options each instance takes a free one, so tests don't get in each other's
 * way. What join returns is a client that asks with the new person's credential, while visitor
 * asks with none.
 */
async function start(options?: InstanceOptions) {
  const instance = await startInstance(options)
  running.push(instance)
  const join = (username: string, profile = {}) => {
    const { user, credential } = instance.addUser({ username, ...profile })
    return { user, ...apiClient(instance, credential) }
  }
  return { instance, join, visitor: apiClient(instance) }
}

it('pages a list by limit, ids and offset', async () => {
  const { instance, join } = await start()
  const amy = join('amy')
  // The texts are the places in ids, so a page reads as a string of digits: "54" is the newest
  // note, then the one before it.
  const ids = Array.from({ length: 6 }, (_, index) => instance.addNote({ by: 'amy', text: `${index}` }).id)
  const page = async (paging: object) => (await amy.ask('notes/timeline', paging)).map((note: { text: string }) => note.text).join('')
  expect(await page({})).toBe('543210')
  expect(await page({ limit: 2 })).toBe('54')
  // The bounds themselves are left out: below ids[4] come 3 and 2.
  expect(await page({ limit: 2, untilId: ids[4] })).toBe('32')
  expect(await page({ limit: 2, offset: 3 })).toBe('21')
  // sinceId alone turns the order round and starts from the bound: after ids[1] come 2 and 3, not
  // the newest two.
  expect(await page({ limit: 2, sinceId: ids[1] })).toBe('23')
  // With both bounds the newest comes first again. The limit of 9 isn't reached, as only 3 and 2
  // lie between 1 and 4.
  expect(await page({ limit: 9, sinceId: ids[1], untilId: ids[4] })).toBe('32')
  await expect(page({ limit: 0 })).rejects.toMatchObject({ code: 'INVALID_PARAM' })
})

it('answers whatever it is asked', async () => {
  const { instance, visitor } = await start()
  await expect(visitor.ask('nothing/here')).rejects.toMatchObject({ code: 'NO_SUCH_ENDPOINT' })
  // Plain objects inherit toString, so a careless lookup by name would find a function here
  // instead of no endpoint.
  await expect(visitor.ask('toString')).rejects.toMatchObject({ code: 'NO_SUCH_ENDPOINT' })
  await expect(visitor.ask('notes/create', { text: 'hello' })).rejects.toMatchObject({ code: 'SIGN_IN_REQUIRED' })
  await expect(visitor.ask('notes/show', { noteId: { $gt: '' } })).rejects.toMatchObject({ code: 'INVALID_PARAM' })
  await expect(apiClient(instance, 'wrong').ask('i')).rejects.toMatchObject({ code: 'WRONG_CREDENTIAL' })
  // The stream refuses during the upgrade, before any socket is open, so the client sees the HTTP
  // status and no API error.
  await expect(apiClient(instance, 'wrong').listen('main')).rejects.toThrow('401')
  const status = async (path: string, init?: RequestInit) => (await fetch(instance.url + path, init)).status
  // JSON.parse throws on the lone brace, and readParameters turns that into INVALID_PARAM instead
  // of a crash.
  expect(await status('/api/i', { method: 'POST', body: '{' })).toBe(400)
  // Two million characters are over the one million bytes that readParameters allows for JSON. The
  // body is still read to its end, which is why fetch gets to see the 413.
  expect(await status('/api/i', { method: 'POST', body: `"${'x'.repeat(2_000_000)}"` })).toBe(413)
  // The percent sequence breaks off in the middle, and decoding such a one throws. It has to end
  // as a 404: an error that got as far as the server's catch would cut the connection, and fetch
  // would reject.
  expect(await status('/files/%E0%A4%A')).toBe(404)
  expect(await status('/proxy/x?url=https://example.com/')).toBe(404)
  // With the slashes encoded, the URL parser leaves the dots alone, so they reach the code that
  // serves files and must not lead out of its folder.
  expect(await status('/twemoji/..%2f..%2f..%2fpackage.json')).toBe(404)
})

it('names the parameter that is missing or wrong', async () => {
  const { join } = await start()
  const amy = join('amy')
  // Gives the code and the parameter's name of a refusal. A call that succeeds gives its result
  // instead, which then fails the comparison.
  const refusalOf = (endpoint: string, params: object) => amy.ask(endpoint, params).catch(error => [error.code, error.info.param])
  expect(await refusalOf('clips/create', {})).toEqual(['INVALID_PARAM', 'name'])
  expect(await refusalOf('clips/create', { name: 'Words', isPublic: 'yes' })).toEqual(['INVALID_PARAM', 'isPublic'])
  expect(await refusalOf('users/show', { userIds: [1] })).toEqual(['INVALID_PARAM', 'userIds'])
  // null counts as left out, so isPublic falls back to false. The userId isn't a parameter of this
  // endpoint: it is ignored, and the clip belongs to the one who asks.
  expect(await amy.ask('clips/create', { name: 'Words', isPublic: null, userId: 'x' })).toMatchObject({ isPublic: false, userId: amy.user.id })
})

it('tells a mistake of its own from one of those who ask', async () => {
  const { instance, join, visitor } = await start()
  join('amy', { email: 'amy@example.com' })
  vi.spyOn(console, 'error').mockReturnValue()
  // Reading a property of null throws a TypeError in the middle of the endpoint. That is no
  // ApiError, so resultOf reports it as a crash and the visitor learns only SERVER_ERROR.
  vi.spyOn(instance.world, 'sendMail').mockImplementation(() => (null as any).oops)
  await expect(visitor.ask('request-reset-password', { username: 'amy', email: 'amy@example.com' })).rejects.toMatchObject({ code: 'SERVER_ERROR' })
  expect(instance.crashes).toEqual([expect.any(TypeError)])
})

it('lets only those ask who may', async () => {
  const { join, visitor } = await start()
  // The expected lists below follow this order: visitor, member, moderator, admin.
  const everybody = [visitor, join('amy'), join('ben', { isModerator: true }), join('cleo', { isAdmin: true })]
  const answersOf = (endpoint: string, params?: object) =>
    Promise.all(everybody.map(who => who.ask(endpoint, params).then(() => 'ok', ({ code }) => code)))
  expect(await answersOf('meta')).toEqual(['ok', 'ok', 'ok', 'ok'])
  expect(await answersOf('clips/list')).toEqual(['SIGN_IN_REQUIRED', 'ok', 'ok', 'ok'])
  // The person is made once, before the four calls, so moderator and admin silence the same one,
  // and neither is refused for coming second.
  expect(await answersOf('admin/silence-user', { userId: join('dan').user.id })).toEqual(['SIGN_IN_REQUIRED', 'ACCESS_DENIED', 'ok', 'ok'])
  // The account to be reset is an admin's: a moderator is turned down, another admin is not.
  expect(await answersOf('admin/reset-password', { userId: join('eve', { isAdmin: true }).user.id })).toEqual(['SIGN_IN_REQUIRED', 'ACCESS_DENIED', 'ACCESS_DENIED', 'ok'])
  expect(await answersOf('admin/get-table-stats')).toEqual(['SIGN_IN_REQUIRED', 'ACCESS_DENIED', 'ok', 'ok'])
  expect(await answersOf('admin/relays/list')).toEqual(['SIGN_IN_REQUIRED', 'ACCESS_DENIED', 'ACCESS_DENIED', 'ok'])
})

it('signs in with a password, a code or a key, and says why not', async () => {
  const { instance, join, visitor } = await start()
  join('amy', { password: 'right' })
  // These two refusals are told apart by id: one for a name that nobody has, one for a wrong
  // password.
  await expect(visitor.ask('signin', { username: 'nobody', password: '' })).rejects.toMatchObject({ id: '6cc579cc-885d-43d8-95c2-b8c7fc963280' })
  await expect(visitor.ask('signin', { username: 'amy', password: 'wrong' })).rejects.toMatchObject({ id: '932c904e-9460-45b7-9ce6-7ed33be7eb2c' })
  // The name is written with a capital here and still finds amy.
  const { i } = await visitor.ask('signin', { username: 'Amy', password: 'right' })
  expect(await apiClient(instance, i).ask('i')).toMatchObject({ username: 'amy' })

  const seed = 'JBSWY3DPEHPK3PXP'
  join('ben', { password: 'right', oneTimeSeed: seed })
  // The letter at the end keeps the token from matching a real code by chance. Leaving the token
  // out, as in the next call, is refused in the same way, so the password alone is not enough.
  await expect(visitor.ask('signin', { username: 'ben', password: 'right', token: '000000x' })).rejects.toMatchObject({ code: 'WRONG_CODE' })
  await expect(visitor.ask('signin', { username: 'ben', password: 'right' })).rejects.toMatchObject({ code: 'WRONG_CODE' })
  expect(await visitor.ask('signin', { username: 'ben', password: 'right', token: oneTimeCode(seed) })).toHaveProperty('i')

  // Plays the part of a security key: the instance is given the public half only, and the private
  // half signs the answers below.
  const { privateKey, publicKey } = generateKeyPairSync('ec', { namedCurve: 'P-256' })
  const key = { id: 'abcdef', name: 'Key', publicKey: publicKey.export({ type: 'spki', format: 'pem' }) }
  join('cleo', { password: 'right', securityKeys: [key], usePasswordLessLogin: true })
  // With usePasswordLessLogin an empty password is no mistake. The first call returns a challenge
  // and the keys that may answer it, not yet a credential.
  const { challenge, challengeId, securityKeys } = await visitor.ask('signin', { username: 'cleo', password: '' })
  expect(securityKeys).toEqual([{ id: 'abcdef' }])
  // Builds what a browser would send after the key was touched. The challenge has to be in the
  // client data, whose hash is part of what is signed, so an answer to one challenge can't serve
  // for another.
  const answer = (signed: string) => {
    const clientData = Buffer.from(JSON.stringify({ type: 'webauthn.get', challenge: Buffer.from(signed, 'base64').toString('base64url'), origin: instance.url }))
    const hash = (data: string | Buffer) => createHash('sha256').update(data).digest()
    // 37 bytes as WebAuthn lays them out: the hash of the host name, one byte of flags with "user
    // present" set, and four for the counter. The name is localhost because startInstance puts it
    // in place of the loopback address.
    const authenticatorData = Buffer.concat([hash('localhost'), Buffer.from([1, 0, 0, 0, 0])])
    return {
      username: 'cleo',
      password: '',
      challengeId,
      credentialId: Buffer.from('abcdef', 'hex').toString('base64url'),
      clientDataJSON: clientData.toString('hex'),
      authenticatorData: authenticatorData.toString('hex'),
      signature: sign('sha256', Buffer.concat([authenticatorData, hash(clientData)]), privateKey).toString('hex'),
    }
  }
  // A signature over another challenge is refused but does not use up the real one, which works in
  // the next line. After that it is spent, and the very same answer is refused.
  await expect(visitor.ask('signin', answer('another'))).rejects.toMatchObject({ code: 'WRONG_SECURITY_KEY' })
  expect(await visitor.ask('signin', answer(challenge))).toHaveProperty('i')
  await expect(visitor.ask('signin', answer(challenge))).rejects.toMatchObject({ code: 'WRONG_SECURITY_KEY' })
})

it('shows a note only to those who may see it, in lists, by id and live', async () => {
  const { instance, join, visitor } = await start()
  const [amy, ben, cleo] = [join('amy'), join('ben'), join('cleo')]
  // Ben follows amy before she writes, which makes him one of the readers of the followers-only
  // note. Cleo does not follow her.
  await ben.ask('following/create', { userId: amy.user.id })
  // The channels have to be open before the notes are made: events are pushed once, and a later
  // listener would miss them.
  const heard = await Promise.all([ben.listen('homeTimeline'), cleo.listen('localTimeline'), visitor.listen('localTimeline')])
  const secret = instance.addNote({ by: 'amy', text: 'for ben', visibility: 'specified', visibleUserIds: [ben.user.id] })
  const closed = instance.addNote({ by: 'amy', text: 'followers', visibility: 'followers' })
  const open = instance.addNote({ by: 'amy', text: 'everybody' })
  // Frames arrive in their own time, so the comparison is repeated until it holds. It covers all
  // three listeners at once, including what cleo and the visitor must not hear.
  await vi.waitFor(() => expect(heard.map(({ events }) => events.map(([, note]) => note.text))).toEqual([['for ben', 'followers', 'everybody'], ['everybody'], ['everybody']]))
  const theirs = async (who: typeof visitor) => (await who.ask('users/notes', { userId: amy.user.id })).map((note: { id: string }) => note.id)
  expect(await theirs(ben)).toEqual([open.id, closed.id, secret.id])
  expect(await theirs(cleo)).toEqual([open.id])
  // A hidden note is answered like one that doesn't exist, so the refusal doesn't give away that
  // there is something to see.
  await expect(cleo.ask('notes/show', { noteId: secret.id })).rejects.toMatchObject({ code: 'NO_SUCH_NOTE' })
  await expect(visitor.ask('notes/reactions', { noteId: closed.id })).rejects.toMatchObject({ code: 'NO_SUCH_NOTE' })
})

it('tells whoever has a note open what happens to it', async () => {
  const { instance, join } = await start()
  const [amy, ben] = [join('amy'), join('ben')]
  const { id: noteId } = instance.addNote({ by: 'amy', text: 'Which?', poll: { choices: ['a', 'b'], multiple: false } })
  const { events, send } = await amy.listen('drive')
  // Subscriptions are counted: two and one taken back leave one, so amy still hears what follows.
  // If "un" ended them all, the list of events would stay empty.
  send('s', { id: noteId })
  send('s', { id: noteId })
  send('un', { id: noteId })
  // Three frames are sent above, and the fourth comes from listen itself. Waiting for all of them
  // makes sure that the subscriptions are settled before ben reacts.
  await vi.waitFor(() => expect(instance.frames).toHaveLength(4))
  await ben.ask('notes/reactions/create', { noteId, reaction: ':party:' })
  // The instance keeps its own emoji with "@." after the name, so this is the reaction that ben
  // has already given, only spelled differently.
  await expect(ben.ask('notes/reactions/create', { noteId, reaction: ':party@.:' })).rejects.toMatchObject({ code: 'ALREADY_REACTED' })
  // A different reaction replaces the first. That is why the events show "unreacted" between two
  // "reacted", and the note ends with a single heart.
  await ben.ask('notes/reactions/create', { noteId, reaction: '❤️' })
  await ben.ask('notes/polls/vote', { noteId, choice: 1 })
  await expect(ben.ask('notes/polls/vote', { noteId, choice: 0 })).rejects.toMatchObject({ code: 'ALREADY_VOTED' })
  expect(await ben.ask('notes/show', { noteId })).toMatchObject({ reactions: { '❤️': 1 }, myReaction: '❤️', poll: { choices: [{ votes: 0 }, { votes: 1, isVoted: true }] } })
  await amy.ask('notes/delete', { noteId })
  // The refused second reaction and the refused second vote leave no event. A deletion has neither
  // reaction nor choice, hence undefined.
  await vi.waitFor(() => expect(events.map(([, { type, body }]) => [type, body?.reaction ?? body?.choice])).toEqual([
    ['reacted', ':party@.:'],
    ['unreacted', ':party@.:'],
    ['reacted', '❤️'],
    ['pollVoted', 1],
    ['deleted', undefined],
  ]))
  expect(events[0]![1].body.emoji).toMatchObject({ name: 'party@.' })
})

it('keeps an empty place where a quoted note was deleted', async () => {
  const { instance, join } = await start()
  const amy = join('amy')
  const quoted = instance.addNote({ by: 'amy', text: 'regretted' })
  // This one has a text of its own and stays when the quoted note goes. The next has none, and
  // disappears together with the note that it repeats, so the timeline ends up with one entry.
  const quote = instance.addNote({ by: 'amy', text: 'look', renoteId: quoted.id })
  instance.addNote({ by: 'amy', renoteId: quoted.id })
  await amy.ask('notes/delete', { noteId: quoted.id })
  const [shown, ...others] = await amy.ask('notes/timeline')
  expect(others).toEqual([])
  expect(shown).toMatchObject({ id: quote.id, renote: { text: null, deletedAt: expect.any(String) } })
})

it('tells every window of the account of a change, in the order of the writes', async () => {
  const { join } = await start()
  const amy = join('amy')
  const windows = [await amy.listen('main'), await amy.listen('main')]
  const scope = ['client', 'base']
  // Each write is awaited before the next, which gives the events an order to keep. null is among
  // the values because here it is something to store and not a parameter left out.
  for (const value of [1, null, { a: [2] }])
    await amy.ask('i/registry/set', { scope, key: 'menu', value })
  const expected = [1, null, { a: [2] }].map(value => ['registryUpdated', { scope, key: 'menu', value }])
  await vi.waitFor(() => expect(windows.map(({ events }) => events)).toEqual([expected, expected]))
  expect(await amy.ask('i/registry/get-all', { scope })).toEqual({ menu: { a: [2] } })
})

it('lets a locked account decide who follows it', async () => {
  const { join } = await start()
  const [amy, ben] = [join('amy'), join('ben', { isLocked: true })]
  const heard = await amy.listen('main')
  await amy.ask('following/create', { userId: ben.user.id })
  // To a locked account, following is only a request: it is pending, and the number of followers
  // stays at 0.
  expect(await ben.ask('i')).toMatchObject({ hasPendingReceivedFollowRequest: true, followersCount: 0 })
  await ben.ask('following/requests/accept', { userId: amy.user.id })
  // Ben removes a follower whom he has accepted. Amy's window hears of it as an "unfollow", though
  // she did nothing.
  await ben.ask('following/invalidate', { userId: amy.user.id })
  // The main channel carries other events too, so only the two kinds in question are compared.
  await vi.waitFor(() => expect(heard.events.filter(([type]) => /^(?:un)?follow$/.test(type)).map(([type, user]) => [type, user.isFollowing, user.hasPendingFollowRequestFromYou]))
    .toEqual([['follow', true, false], ['unfollow', false, false]]))

  // Carl is somebody amy follows, so his request is accepted at once and makes the one follower.
  // She no longer follows ben after he removed her above, so his request waits.
  await amy.ask('i/update', { isLocked: true, autoAcceptFollowed: true })
  const carl = join('carl')
  await amy.ask('following/create', { userId: carl.user.id })
  await carl.ask('following/create', { userId: amy.user.id })
  await ben.ask('following/create', { userId: amy.user.id })
  expect(await amy.ask('i')).toMatchObject({ followersCount: 1, hasPendingReceivedFollowRequest: true })
})

it('agrees about what is read', async () => {
  const { instance, join } = await start()
  const amy = join('amy')
  join('ben')
  const { events, send } = await amy.listen('main')
  // The mention in the text causes both a notification and an unread mention. They are kept apart
  // and have to be read apart, which the two frames below do.
  const note = instance.addNote({ by: 'ben', text: 'hello @amy' })
  const [notification] = await amy.ask('i/notifications')
  expect(notification).toMatchObject({ type: 'mention', isRead: false, note: { id: note.id }, user: { username: 'ben' } })
  expect(await amy.ask('i')).toMatchObject({ hasUnreadNotification: true, hasUnreadMentions: true })
  send('readNotification', { id: notification.id })
  send('sr', { id: note.id })
  // As there was only one notification, reading it brings "readAllNotifications" right after
  // "readNotifications".
  await vi.waitFor(() => expect(events.map(([type]) => type)).toEqual([
    'notification',
    'unreadNotification',
    'mention',
    'unreadMention',
    'readNotifications',
    'readAllNotifications',
    'readAllUnreadMentions',
  ]))
  expect(await amy.ask('i')).toMatchObject({ hasUnreadNotification: false, hasUnreadMentions: false })
})

it('takes uploads and lets nothing in them run', async () => {
  const { instance, join } = await start()
  const { credential } = instance.addUser({ username: 'amy' })
  const amy = apiClient(instance, credential)
  join('ben')
  // One field comes before the file and one after it. Both must count, so the form can't be taken
  // as complete when the file ends.
  const form = new FormData()
  form.append('force', 'true')
  form.append('file', new Blob(['<script>alert(1)</script>'], { type: 'text/html' }), 'päge.html')
  form.append('name', 'päge.html')
  // No Content-Type is given, because fetch has to write it itself with the boundary of the form.
  // The credential travels in the header, from which readParameters makes the field i.
  const response = await fetch(`${instance.url}/api/drive/files/create`, { method: 'POST', body: form, headers: { Authorization: `Bearer ${credential}` } })
  const file = await response.json()
  expect(file).toMatchObject({ name: 'päge.html', type: 'text/html', size: 25, thumbnailUrl: null, folderId: null })
  const { headers } = await fetch(file.url)
  expect(headers.get('Content-Security-Policy')).toContain('sandbox')
  expect(headers.get('X-Content-Type-Options')).toBe('nosniff')
  // "<script>" takes up bytes 0 to 7, so 8 to 12 are the five letters of "alert". The answer must
  // be 206, or a player could not jump.
  const part = await fetch(file.url, { headers: { Range: 'bytes=8-12' } })
  expect([part.status, part.headers.get('Content-Range'), await part.text()]).toEqual([206, 'bytes 8-12/25', 'alert'])
  // act asks without HTTP, so a refusal arrives as a thrown error. The file is amy's, and ben
  // can't delete it.
  await expect(instance.act('ben', 'drive/files/delete', { fileId: file.id })).rejects.toThrow()
  expect(await amy.ask('drive/files', { type: 'image/*' })).toEqual([])
  expect(await amy.ask('drive/files')).toHaveLength(1)
})

it('refuses to move a folder into itself or to delete a full one', async () => {
  const { join } = await start()
  const amy = join('amy')
  const outer = await amy.ask('drive/folders/create', { name: 'outer' })
  const inner = await amy.ask('drive/folders/create', { name: 'inner', parentId: outer.id })
  // Outer already holds inner. Putting it below inner would close a circle that no walk up through
  // the parents could leave.
  await expect(amy.ask('drive/folders/update', { folderId: outer.id, parentId: inner.id })).rejects.toMatchObject({ message: 'detected-circular-definition' })
  // Inner is still in there. The last line shows that neither refusal has changed anything: inner
  // is found, and in its old place.
  await expect(amy.ask('drive/folders/delete', { folderId: outer.id })).rejects.toMatchObject({ id: 'b0fc8a17-963c-405d-bfbc-859a487295e1' })
  expect(await amy.ask('drive/folders/show', { folderId: inner.id })).toMatchObject({ parent: { name: 'outer' } })
})

it('completes a sign-up and a new password by mail, each link once', async () => {
  const { instance, visitor } = await start({ meta: { emailRequiredForSignup: true } })
  await visitor.ask('signup', { username: 'amy', password: 'first', emailAddress: 'amy@example.com', invitationCode: null })
  // The code is the last part of the link, taken from the mail as the person would open it.
  const code = instance.mails[0]!.link.split('/').pop()
  const { i } = await visitor.ask('signup-pending', { code })
  expect(await apiClient(instance, i).ask('i')).toMatchObject({ username: 'amy', email: 'amy@example.com' })
  await expect(visitor.ask('signup-pending', { code })).rejects.toMatchObject({ code: 'INVALID_CODE' })
  // A wrong address is not refused, as that would tell a stranger which one belongs to the
  // account. It shows only in the mails: two in all, one for the sign-up and one for the right
  // address.
  await visitor.ask('request-reset-password', { username: 'amy', email: 'else@example.com' })
  await visitor.ask('request-reset-password', { username: 'amy', email: 'amy@example.com' })
  expect(instance.mails).toHaveLength(2)
  const token = instance.mails[1]!.link.split('/').pop()
  await visitor.ask('reset-password', { token, password: 'second' })
  await expect(visitor.ask('reset-password', { token, password: 'third' })).rejects.toMatchObject({ code: 'INVALID_CODE' })
  expect(await visitor.ask('signin', { username: 'amy', password: 'second' })).toHaveProperty('i')
})

it('keeps silenced people and switched-off timelines from the public, not from the staff', async () => {
  const { instance, visitor } = await start()
  const { user } = instance.addUser({ username: 'loud' })
  instance.addNote({ by: 'loud', text: 'LISTEN' })
  const staff = apiClient(instance, instance.addUser({ username: 'mod', isModerator: true }).credential)
  expect(await visitor.ask('notes/local-timeline', {})).toHaveLength(1)
  // The note was public before, so silencing reaches back to what has already been written.
  await staff.ask('admin/silence-user', { userId: user.id })
  expect(await visitor.ask('notes/local-timeline', {})).toEqual([])
  instance.addNote({ by: 'mod', text: 'Better so.' })
  // Changes the settings of the running instance directly, without an endpoint. The next call goes
  // by them: the public gets an empty list and no error, while staff still get one.
  instance.world.meta.disableLocalTimeline = true
  expect(await visitor.ask('notes/local-timeline', {})).toEqual([])
  expect(await staff.ask('notes/local-timeline', {})).toHaveLength(1)
})

it('shows an ad until it ends, and takes back the emoji that it has exported', async () => {
  const { instance } = await start()
  instance.addUser({ username: 'mod', isModerator: true })
  const ad = { url: 'https://bakery.example', imageUrl: null, place: 'square', priority: 'middle', ratio: 1, memo: null }
  // The ad runs for one minute. The clock is then set two minutes ahead, past its end, without
  // waiting.
  await instance.act('mod', 'admin/ad/create', { ...ad, expiresAt: Date.now() + 60_000 })
  const countAds = async () => (await instance.act('mod', 'meta', {})).ads.length
  expect(await countAds()).toBe(1)
  vi.setSystemTime(Date.now() + 120_000)
  expect(await countAds()).toBe(0)
  // Gives the real clock back, since otherwise the rest of this test would go on in the shifted
  // time.
  vi.useRealTimers()

  // Ids are left out of the comparison, as an emoji that comes back by import need not have its
  // old one. arrayContaining asks that none is missing, in whatever order.
  const before = instance.world.meta.emojis.map(({ id, ...emoji }) => emoji)
  await instance.act('mod', 'export-custom-emojis', {})
  await instance.act('mod', 'admin/emoji/delete-bulk', { ids: instance.world.meta.emojis.slice(0, 2).map(({ id }) => id) })
  // The instance started without samples or uploads, so the first file is the export.
  const [file] = instance.world.db.files
  await instance.act('mod', 'admin/emoji/import-zip', { fileId: file!.id })
  expect(instance.world.meta.emojis.map(({ id, ...emoji }) => emoji)).toEqual(expect.arrayContaining(before))
})

it('keeps no password and no credential as it is', async () => {
  const { instance } = await start()
  const { credential } = instance.addUser({ username: 'amy', password: 'in the clear' })
  // The whole database as text, so that a secret would be found wherever it was kept. The name is
  // looked for first: without it, an empty dump would pass the other two checks.
  const kept = JSON.stringify(instance.world.db.dump())
  expect(kept).toContain('"amy"')
  expect(kept).not.toContain('in the clear')
  expect(kept).not.toContain(credential)
})

it('holds and fails what a test wants to see', async () => {
  const { instance, join } = await start()
  const amy = join('amy')
  // Holds for one call only. The error reaches the client unchanged, and the call after it is
  // answered as usual.
  instance.fail('notes/timeline', { message: 'Too fast', code: 'RATE_LIMIT', id: 'x1' })
  await expect(amy.ask('notes/timeline')).rejects.toEqual({ message: 'Too fast', code: 'RATE_LIMIT', id: 'x1' })
  const release = instance.hold('notes/timeline')
  const answer = amy.ask('notes/timeline')
  // Two, because the failed call was recorded as well. Only once the held one has arrived may the
  // note be added, or the answer could contain it.
  await vi.waitFor(() => expect(instance.requests.filter(({ endpoint }) => endpoint === 'notes/timeline')).toHaveLength(2))
  instance.addNote({ by: 'amy', text: 'later' })
  release()
  // Empty although the note is there by now: the answer was put into text before it began to wait.
  expect(await answer).toEqual([])
})

it('shows a sample world in which every screen has something', async () => {
  const { instance, visitor } = await start({ sample: true })
  // The name of the endpoint goes to expect as a message, so a failure says which screen would be
  // empty.
  for (const endpoint of ['notes/featured', 'notes/local-timeline', 'notes/global-timeline', 'announcements', 'hashtags/trend'])
    expect(await visitor.ask(endpoint), endpoint).not.toEqual([])
  const { credential } = instance.signIn('mira')!
  const mira = apiClient(instance, credential)
  for (const endpoint of ['notes/timeline', 'notes/mentions', 'i/notifications', 'users/lists/list', 'antennas/list', 'clips/list'])
    expect(await mira.ask(endpoint), endpoint).not.toEqual([])

  // Stories last a day, the sample ones as long as the instance.
  const { db } = instance.world
  const stories = await mira.ask('quick-pruffs/timeline')
  expect(new Set(stories.map(({ type }: { type: string }) => type)).size).toBe(5)
  // Moves all stories back to 1970, far beyond their day, so that the timeline runs empty without
  // any waiting.
  for (const story of db.stories)
    story.createdAt = new Date(0).toISOString()
  expect(await mira.ask('quick-pruffs/timeline')).toEqual([])
  // The database has people in it already, so startInstance renews the sample stories instead of
  // making the sample world again. The credential is kept there too and works with the second
  // instance.
  const { instance: tomorrow } = await start({ sample: true, database: db })
  expect(await apiClient(tomorrow, credential).ask('quick-pruffs/timeline')).toHaveLength(stories.length)
})
