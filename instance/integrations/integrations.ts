/*
 * Holds the accounts a person has linked elsewhere, one record per person, and gives an empty set
 * for whoever has none.
 */
import type { World } from '../world'
import type { Integrations } from '@/core/api/records/account'
import { Table } from '../table'

export function tables() {
  return {
    /** by person */
    integrations: new Table<Integrations & { id: string }>(),
  }
}

export function integrationsOf({ db }: Pick<World, 'db'>, userId: string): Integrations {
  const { id, ...linked } = db.integrations.get(userId) ?? { id: userId }
  return linked
}
