// All running scripts together take the page's thread for some milliseconds, then everything else has its turn.

const longestTurn = 10
/** Looking at the clock takes longer than most steps. */
const stepsBetweenLooks = 50

let endOfTurn: number | undefined
let stepsToLook = 0
const waiting = new Set<() => void>()

// A message is a task of its own, and comes sooner than any timer.
const { port1, port2 } = new MessageChannel()
port1.onmessage = () => {
  endOfTurn = undefined
  for (const goOn of waiting) {
    if (isTimeUp())
      return
    waiting.delete(goOn)
    goOn()
  }
}

/** Whether scripts have to hand back the thread before their next step. */
export function isTimeUp(isLongStep = false): boolean {
  if (--stepsToLook > 0 && !isLongStep)
    return false
  const now = performance.now()
  if (endOfTurn === undefined) {
    endOfTurn = now + longestTurn
    port2.postMessage(null)
  }
  const isUp = now >= endOfTurn
  stepsToLook = isUp ? 0 : stepsBetweenLooks
  return isUp
}

/** For whoever has heard that the time is up: goes on in a later task, in turn with the other scripts. */
export function goOnLater(goOn: () => void): void {
  waiting.add(goOn)
}
