import { isAttended, isUsedSince, whenAttended } from '@/core/input/attendance'
import { onSeen } from '@/core/input/elementObservers'
import { appStream, mainChannelConnection } from '@/core/stream/appStream'

/** Unread notifications on the page that nobody has looked at yet, and how to stop waiting for that. */
const unseen = new Set<() => void>()

// One ear for all entries: once everything has been read, none has anything to tell.
mainChannelConnection?.on('readAllNotifications', () => unseen.forEach(stop => stop()))

/** When the last notification came that nobody saw coming: after a reload or a lost connection there can be some. */
let lastCame = performance.timeOrigin
mainChannelConnection?.on('notification', () => {
  if (!isAttended())
    lastCame = Date.now()
})
appStream.on('_reconnected_', () => lastCame = Date.now())

/** Whether somebody has been there since the last notification came. */
export const isAllSeen = (): boolean => isUsedSince(lastCame) && appStream.state !== 'reconnecting'

/** Tells the server that a notification was read, as soon as somebody sees its element. Gives a function that calls it off. */
export function markReadWhenSeen(element: Element, id: string): () => void {
  let stopWaiting: (() => void) | undefined
  const stopWatching = onSeen(element, () => {
    stopWaiting?.()
    stopWaiting = whenAttended(() => {
      markRead(id)
      stop()
    })
  })
  function stop() {
    stopWatching()
    stopWaiting?.()
    unseen.delete(stop)
  }
  unseen.add(stop)
  return stop
}

export function markRead(id: string): void {
  appStream.send('readNotification', { id })
}
