/** Whoever has touched nothing for so long may be elsewhere. */
const patience = 5 * 60 * 1000

// Opening the page is a use of it.
let lastUse = Date.now()
const waiting = new Set<() => void>()

/** Whether somebody can be thought to look at the window. */
export const isAttended = (): boolean => document.hasFocus() && Date.now() - lastUse < patience

/** Calls back as soon as somebody looks at the window; gives the function that calls it off. */
export function whenAttended(callback: () => void): () => void {
  if (isAttended())
    callback()
  else
    waiting.add(callback)
  return () => void waiting.delete(callback)
}

function noteUse(): void {
  lastUse = Date.now()
  if (!waiting.size || !isAttended())
    return
  const callbacks = [...waiting]
  waiting.clear()
  callbacks.forEach(callback => callback())
}
for (const event of ['keydown', 'pointerdown', 'pointermove', 'wheel'])
  window.addEventListener(event, noteUse, { passive: true, capture: true })
// That of the window alone: elements get it from the client, too.
window.addEventListener('focus', noteUse)
