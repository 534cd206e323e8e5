/*
 * Keeps values of any kind for clients, each under a scope and a key. Every handler looks only
 * among the entries of the account that asks, through `entriesIn` and `entry` or by `userId`.
 * Setting a value also tells the account's windows, so that they can follow.
 */
import type { Database } from '../database'
import type { Answers } from '../endpoint'
import type { Person } from '../users/records'
import type { RegistryEndpoints } from '@/core/api/endpoints/registry'
import { member } from '../endpoint'
import { fail } from '../errors'
import { newId } from '../ids'
import { anything, listOf, text } from '../parameters'
import { Table } from '../table'

export function tables() {
  return {
    registry: new Table<{ id: string, userId: string, scope: string[], key: string, value: unknown, updatedAt?: string }>(),
  }
}

export const endpoints: Answers<RegistryEndpoints> = {
  'i/registry/get-all': member({ scope: listOf(text) }, ({ scope }, { me, db }) =>
    Object.fromEntries(entriesIn(db, me, scope).map(({ key, value }) => [key, value]))),
  'i/registry/get': member({ scope: listOf(text), key: text }, ({ scope, key }, { me, db }) => (entry(db, me, scope, key) ?? fail('NO_SUCH_KEY')).value),
  'i/registry/keys': member({ scope: listOf(text) }, ({ scope }, { me, db }) => entriesIn(db, me, scope).map(({ key }) => key)),
  'i/registry/scopes': member({}, (_params, { me, db }) =>
    [...new Map(db.registry.filter(({ userId }) => userId === me.id).map(({ scope }) => [JSON.stringify(scope), scope])).values()]),
  'i/registry/keys-with-type': member({ scope: listOf(text) }, ({ scope }, { me, db }) =>
    Object.fromEntries(entriesIn(db, me, scope).map(({ key, value }) => [key, value === null ? 'null' : Array.isArray(value) ? 'array' : typeof value]))),
  'i/registry/get-detail': member({ scope: listOf(text), key: text }, ({ scope, key }, { me, db }) => {
    // Entries may lack a date; then the day when the account was made stands in for it.
    const { value, updatedAt = me.createdAt } = entry(db, me, scope, key) ?? fail('INVALID_PARAM')
    return { value, updatedAt }
  }),

  'i/registry/set': member({ scope: listOf(text), key: text, value: anything }, ({ scope, key, value = null }, { me, db, stream }) => {
    // A known key keeps its id. With a new one there could be two records for the key, and `entry`
    // would go on finding the first. A value that is left out is stored as null.
    db.registry.add({ id: entry(db, me, scope, key)?.id ?? newId(), userId: me.id, scope, key, value, updatedAt: new Date().toISOString() })
    stream.tell(me.id, 'main', 'registryUpdated', { scope, key, value })
  }),

  'i/registry/remove': member({ scope: listOf(text), key: text }, ({ scope, key }, { me, db }) => {
    const { id } = entry(db, me, scope, key) ?? fail('NO_SUCH_KEY')
    db.registry.delete(id)
  }),
}

/**
 * Scopes are compared as JSON, so the parts and their order must be the same: `['a', 'b']` is
 * neither `['b', 'a']` nor `['a,b']`. An outer scope doesn't include the inner ones: `['a']` finds
 * nothing that is stored under `['a', 'b']`.
 */
function entriesIn(db: Database, me: Person, scope: string[]) {
  const wanted = JSON.stringify(scope)
  return db.registry.filter(entry => entry.userId === me.id && JSON.stringify(entry.scope) === wanted)
}

function entry(db: Database, me: Person, scope: string[], key: string) {
  return entriesIn(db, me, scope).find(entry => entry.key === key)
}
