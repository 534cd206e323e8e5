import { i18n } from '@/locales/i18n'
import { showWaiting } from './popups/dialogs'
import { mayLose } from './popups/mayLose'
import { readStored } from './storage'
import { ownPath } from './text/links'

export const clientVersion = __CLIENT_VERSION__

/** The layout chosen for signed-in people: `deck`, `classic`, or anything else for the universal one. */
export const uiShell = readStored('ui')

/** Reloads the other windows of the app: a posted null in place, a posted path at that path; a posted `leaver` has signed out. */
export const reloadChannel = new BroadcastChannel('reload')

const unfinished = new Set<Promise<unknown>>()

/** Work that would be lost if the page went before it was done, such as a preference or a photo on its way to the server. */
export function finishBeforeReload(work: Promise<unknown>): void {
  const settled = work.catch(() => {}).finally(() => unfinished.delete(settled))
  unfinished.add(settled)
}

const hurried: (() => void)[] = []

/** For work that waits a while before it begins: it's called on to begin at once when the page is about to go. */
export function sendBeforeLeaving(send: () => void): void {
  hurried.push(send)
  window.addEventListener('pagehide', send)
}

export const allFinished = () => Promise.all(unfinished)

/** Reloads the app in this window, at `path` when one is given, unless people would rather keep what they haven't saved. */
export async function reloadApp(path?: string): Promise<void> {
  if (!await mayLose())
    return
  hurried.forEach(send => send())
  await Promise.race([allFinished(), new Promise(resolve => setTimeout(resolve, 2000))])
  // In a tunnel the browser would have nothing to show in place of this page.
  if (!navigator.onLine) {
    showWaiting(undefined, i18n.ts.waitingForNetwork)
    await new Promise(resolve => addEventListener('online', resolve, { once: true }))
  }
  if (path)
    return location.assign(ownPath(path))
  location.reload()
}
