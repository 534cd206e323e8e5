import type { VNode } from 'vue'
import { h } from 'vue'
import { serverNow } from '@/core/api/serverTime'
import { globalEvents } from '@/core/events'
import { atFirstTouch } from '@/core/input/pointerWatch'
import { asText } from '@/core/text/asText'
import { absoluteTime, relativeTime } from './timeTexts'

type Mode = 'relative' | 'absolute' | 'detail'

interface TimeProps {
  time: Date | string
  mode?: Mode
}

/** When something happened. The text goes on by itself for as long as it's on the page. */
export function drawTime({ time, mode = 'relative' }: TimeProps): VNode {
  const datetime = time instanceof Date ? time.toJSON() ?? '' : asText(time)
  setClock()
  // Another moment is another element: this one may bear its date already.
  return h('time', { 'key': datetime, datetime, 'data-mode': mode }, textOf(datetime, mode))
}

function textOf(datetime: string, mode: Mode): string {
  const date = new Date(datetime)
  if (mode === 'absolute')
    return absoluteTime(date)
  const relative = relativeTime(date.getTime(), serverNow())
  return mode === 'relative' ? relative : `${absoluteTime(date)} (${relative})`
}

// The first formatted date makes the browser load its language data, which would hold up the first notes.
atFirstTouch('datetime', element => element.title = absoluteTime(new Date((element as HTMLTimeElement).dateTime)))

let isClockSet = false

/** One clock for all times on the page, and none when there are no more. */
function setClock(): void {
  if (isClockSet)
    return
  isClockSet = true
  setTimeout(requestAnimationFrame, 10_000, () => {
    isClockSet = false
    bringUpToDate()
  })
}

/** What lies in the page cache is no part of the document, and waits for its return. */
function bringUpToDate(): void {
  for (const element of document.querySelectorAll<HTMLTimeElement>('time[data-mode]')) {
    const text = textOf(element.dateTime, element.dataset.mode as Mode)
    if (text !== element.textContent)
      element.textContent = text
    setClock()
  }
}

globalEvents.on('pageReturned', bringUpToDate)
