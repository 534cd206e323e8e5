import { onSeen } from '@/core/input/elementObservers'
import { appStream, mainChannelConnection } from '@/core/stream/appStream'

/** Unread notifications on the page that nobody has looked at yet, and how to stop waiting for that. */
const unseen = new Set<() => void>()

// One ear for all entries: once everything has been read, none has anything to tell.
mainChannelConnection?.on('readAllNotifications', () => unseen.forEach(stop => stop()))

/** Tells the server that a notification was read, as soon as its element is seen. Gives a function that calls it off. */
export function markReadWhenSeen(element: Element, id: string): () => void {
  const stopWatching = onSeen(element, () => {
    stop()
    markRead(id)
  })
  function stop() {
    stopWatching()
    unseen.delete(stop)
  }
  unseen.add(stop)
  return stop
}

export function markRead(id: string): void {
  appStream.send('readNotification', { id })
}
