import type { UserDetailed } from '@/core/api/records/user'
import { onScopeDispose } from 'vue'
import { apiRequest } from '@/core/api/request'
import { appStream } from '@/core/stream/appStream'

type Listener = (user: UserDetailed) => void

// A page of followers holds dozens of buttons: one connection finds those that an event concerns.
const listeners = new Map<string, Set<Listener>>()
let connection: ReturnType<typeof appStream.useChannel<'main'>> | undefined
let events = 0

/** Calls back when the account's relation to a user changes, on whatever device it happened. */
export function onRelationChange(userId: string, listener: Listener): void {
  connection ??= connect()
  const forUser = listeners.get(userId) ?? new Set()
  listeners.set(userId, forUser.add(listener))

  onScopeDispose(() => {
    forUser.delete(listener)
    if (!forUser.size)
      listeners.delete(userId)
    if (!listeners.size) {
      connection?.dispose()
      connection = undefined
    }
  })
}

function connect() {
  const main = appStream.useChannel('main')
  main.on('follow', hear)
  main.on('unfollow', hear)
  return main
}

function hear(user: UserDetailed) {
  events++
  tell(user)
}

function tell(user: UserDetailed) {
  listeners.get(user.id)?.forEach(listener => listener(user))
}

appStream.on('_reconnected_', catchUp)

/** What happened while the connection was lost is asked for all at once. */
async function catchUp() {
  if (!listeners.size)
    return
  const before = events
  try {
    const users = await apiRequest('users/show', { userIds: [...listeners.keys()] })
    // What was heard meanwhile is newer.
    if (events === before)
      users.forEach(tell)
  }
  catch (error) {
    console.error('Whom the account follows by now is unknown:', error)
  }
}
