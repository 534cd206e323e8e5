import type { UserDetailed } from '@/core/api/records/user'
import { onScopeDispose } from 'vue'
import { appStream } from '@/core/stream/appStream'

type Listener = (user: UserDetailed) => void

// A page of followers holds dozens of buttons: one connection finds those that an event concerns.
const listeners = new Map<string, Set<Listener>>()
let connection: ReturnType<typeof appStream.useChannel<'main'>> | undefined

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
  const tell = (user: UserDetailed) => listeners.get(user.id)?.forEach(listener => listener(user))
  main.on('follow', tell)
  main.on('unfollow', tell)
  return main
}
