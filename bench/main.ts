// `npm run bench` measures how fast the client is, always against a yardstick in the same run.
// `npm run bench -- start paging` runs only these.
import type { Measure, Result } from './bench'
import process from 'node:process'
import { fileURLToPath } from 'node:url'
import { chromium } from '@playwright/test'
import { startInstance } from '../instance'
import { findChromium } from '../scripts/chromium.mjs'
import { benchOf } from './bench'
import { chatTyping, liveMessages, openChat } from './chat'
import { afterDashboard, blockedHosts, chosenEmoji, userFilter } from './controlPanel'
import { wideDeck } from './deck'
import { emojiTab } from './emojiTab'
import { followers } from './followers'
import { gameKey } from './game'
import { idlePage } from './idle'
import { movingWall, signInForm, welcomeWall } from './joining'
import { links } from './links'
import { besideWidgets, liveNotes, liveReactions, memory, paging, scrolling } from './list'
import { liveChat, livePicture } from './live'
import { hostileTexts, posting } from './markup'
import { pageInputs } from './pageInputs'
import { photos } from './photos'
import { picker } from './picker'
import { placeholders } from './pictures'
import { PlainBrowser } from './plainBrowser'
import { queuedNotes } from './queue'
import { rows } from './rows'
import { scripts } from './scripts'
import { seedNotes } from './seeds'
import { backups, decorations, sliders, styleBuilder, wordMutes } from './settings'
import { manyEmoji, start, weight } from './start'
import { afterPeople, busyTimeline, wandering } from './staying'
import { oneStory, startWithStories } from './stories'
import { stream } from './stream'
import { suggestions } from './suggestions'
import { themeChange } from './themeChange'
import { typing } from './typing'
import { userLists } from './userLists'
import { idleBars, longMetrics } from './widgets'

/**
 * The keys are the names accepted on the command line, and their order is the order of a full run.
 * All measures share one instance, so notes and users that one adds are still there for those
 * after it.
 */
const measures: Record<string, Measure> = { weight, start, manyEmoji, links, rows, scripts, paging, liveNotes, liveReactions, wideDeck, memory, scrolling, besideWidgets, posting, hostileTexts, picker, emojiTab, suggestions, typing, pageInputs, movingWall, signInForm, welcomeWall, followers, stream, themeChange, photos, queuedNotes, placeholders, idlePage, busyTimeline, wandering, afterPeople, openChat, liveMessages, chatTyping, wordMutes, styleBuilder, sliders, backups, decorations, userLists, idleBars, longMetrics, liveChat, livePicture, gameKey, startWithStories, oneStory, userFilter, blockedHosts, chosenEmoji, afterDashboard }

const chosen = process.argv.slice(2)
/**
 * Object.hasOwn looks at own keys only, so an inherited name such as "toString" counts as unknown
 * too.
 */
const unknown = chosen.find(name => !Object.hasOwn(measures, name))
if (unknown) {
  console.error(`There is no measure "${unknown}". There are: ${Object.keys(measures).join(', ')}`)
  // Nothing has been started yet, so leaving here needs no tidying up.
  process.exit(1)
}

const instance = await startInstance({ folder: fileURLToPath(new URL('pages', import.meta.url)) })
seedNotes(instance)
const browser = await chromium.launch({ executablePath: findChromium() })
const plainBrowser = await PlainBrowser.launch()
const bench = await benchOf(instance, browser, plainBrowser)

console.log(line(['', 'client', 'yardstick', 'ratio', 'target']))
// Names given run in the order given, and a name given twice runs twice. One measure ends before
// the next begins, so they don't compete for the processor.
for (const name of chosen.length ? chosen : Object.keys(measures)) {
  try {
    for (const result of await measures[name]!(bench))
      console.log(rowOf(result))
  }
  catch (error) {
    // Only the first line of the error is shown, and the remaining measures still run. The exit
    // code tells of the failure at the end; a missed target shows only as ✗ in its row.
    console.log(line([`${name} failed`, String(error).split('\n')[0]!]))
    process.exitCode = 1
  }
}
await browser.close()
plainBrowser.close()
await instance.close()

function rowOf({ what, client, yardstick, unit, most, least }: Result): string {
  // Without a yardstick, the limits apply to the amount itself, as with memory in MB.
  const compared = yardstick === undefined ? client : client / yardstick
  // A limit that isn't given can't be missed. The comparison uses the unrounded value: 2.04
  // against at most 2 is printed as 2, yet gets ✗.
  const isMet = compared <= (most ?? Infinity) && compared >= (least ?? -Infinity)
  const target = most === undefined ? `≥ ${round(least ?? 0)}` : `≤ ${round(most)}`
  const amount = (value: number) => `${round(value)} ${unit}`.trim()
  return line([what, amount(client), yardstick === undefined ? '' : amount(yardstick), yardstick === undefined ? '' : round(compared), `${target} ${isMet ? '✓' : '✗'}`])
}

function round(value: number): string {
  // From 20 on there are no decimals, so 58.8 becomes "59"; below that there is one, and Number
  // drops a trailing zero: 2.04 becomes "2".
  return value >= 20 ? value.toFixed() : String(Number(value.toFixed(1)))
}

function line([what, ...cells]: string[]): string {
  // Longer texts aren't cut; they push the cells of their row to the right.
  return what!.padEnd(52) + cells.map(cell => cell.padStart(12)).join('')
}
