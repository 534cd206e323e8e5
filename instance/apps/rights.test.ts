// @vitest-environment node
import type { Instance } from '..'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startInstance } from '..'
import { apiClient } from '../../tests/apiClient'

let instance: Instance
let noteId: string
/**
 * Keyed by the first column of the table below, so a label there must match a key set in
 * beforeAll.
 */
const asked = new Map<string, ReturnType<typeof apiClient>>()

/**
 * Amy grants the rights herself, through the endpoint, and the client speaks with the token that
 * comes back. Called with no argument it asks for an empty list, which gives an app that may do
 * nothing.
 */
async function appWith(...permission: string[]) {
  const { token } = await instance.act('amy', 'orauth/gen-token', { session: null, permission })
  return apiClient(instance, token)
}

beforeAll(async () => {
  instance = await startInstance()
  instance.addUser({ username: 'amy' })
  // Visible to followers only, so an app without read:account gets NO_SUCH_NOTE, as a visitor
  // would, while one with it sees the note as amy does.
  noteId = instance.addNote({ by: 'amy', text: 'for friends', visibility: 'followers' }).id
  asked.set('nothing', await appWith())
  asked.set('read:account', await appWith('read:account'))
  asked.set('write:notes', await appWith('write:notes'))
  asked.set('everything', await appWith('read:account', 'write:account', 'write:notes'))
})
afterAll(async () => {
  await instance.close()
  expect(instance.crashes).toEqual([])
})

it.each([
  ['read:account', 'i', {}, undefined],
  ['write:notes', 'i', {}, 'PERMISSION_DENIED'],
  ['write:notes', 'notes/create', { text: 'x' }, undefined],
  ['read:account', 'notes/create', { text: 'x' }, 'PERMISSION_DENIED'],
  // What is open to visitors shows an app no more than them.
  ['nothing', 'meta', {}, undefined],
  ['nothing', 'notes/show', 'own note', 'NO_SUCH_NOTE'],
  ['read:account', 'notes/show', 'own note', undefined],
  // No right reaches what would give an app further rights, or the account itself.
  ['everything', 'orauth/gen-token', { session: null, permission: ['write:drive'] }, 'PERMISSION_DENIED'],
  ['everything', 'i/change-password', { currentPassword: 'a', newPassword: 'b' }, 'PERMISSION_DENIED'],
] as const)('an app with %s asks %s %j: %s', async (right, endpoint, params, refusal) => {
  // An answer becomes undefined and a refusal its code, so both compare with the last column. The
  // text 'own note' holds the place of the id, because the table is built before beforeAll has
  // made the note.
  const answer = asked.get(right)!.ask(endpoint, params === 'own note' ? { noteId } : params).then(() => undefined, ({ code }) => code)
  expect(await answer).toBe(refusal)
})

it('lets no app listen to the live events of its owner', async () => {
  await expect(asked.get('everything')!.listen('main')).rejects.toThrow('401')
})
