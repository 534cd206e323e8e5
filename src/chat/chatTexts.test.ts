/*
 * Checks the texts and small values that a chat shows: ages, day names, links, file sizes, icons,
 * picture places, summaries and reaction titles, and how news changes a message. The expected
 * words are English, so that language is loaded before the first test, and the test that changes
 * to German changes back at its end. Ages and days are measured from one fixed noon that is handed
 * in as `now`, which keeps the results the same whenever the tests run.
 */
import type { DriveFile } from '@/core/api/records/drive'
import { beforeAll, expect, it } from 'vitest'
import { loadFurtherTexts, loadLanguage } from '@/locales/i18n'
import { messageSummary } from './chats'
import { activityText, clockTime, dayLabel, dayOf, shortAge } from './chatTimes'
import { attachmentIcon, pictureSize, sizeText } from './files'
import { withNews } from './messageList'
import { reactionChips } from './reactions'
import { textParts } from './textParts'

beforeAll(() => Promise.all([loadLanguage('en-US'), loadFurtherTexts()]))

const minute = 60_000
const day = 24 * 60 * minute
/**
 * Months count from zero: this is noon of Monday, March 30, 2026, in local time, the day after
 * Berlin changes its clocks.
 */
const now = new Date(2026, 2, 30, 12).getTime()
const ago = (span: number) => new Date(now - span).toISOString()

// A time ahead of the clock gives a negative span, which is under a minute too. One millisecond
// short of a week still rounds down to 6 days; after 25 days the date takes over.
it.each([[-minute, 'now'], [minute - 1, 'now'], [5 * minute, '5m'], [day - 1, '23h'], [7 * day - 1, '6d'], [25 * day, 'Mar 5']])('an age of %i ms is %s', (span, text) => {
  expect(shortAge(ago(span), now)).toBe(text)
})

it.each([[undefined, 'Offline'], [ago(0), 'Active now'], [ago(5 * minute), 'Active 5m ago'], [ago(7 * day - 60 * minute), 'Active 6d ago'], [ago(7 * day), 'Offline']])('somebody last seen at %s is "%s"', (time, text) => {
  expect(activityText(time, now)).toBe(text)
})

it('names days, also across a change of the clocks', () => {
  // Berlin has 23 hours on this Sunday; elsewhere it's a day like any other.
  const label = (date: number, month = 2, year = 2026) => dayLabel(new Date(year, month, date).getTime(), now)
  // In Berlin the 29th began 23 hours before the 30th, and 23 / 24 still rounds to one day. The
  // 23rd is seven days back, where weekday names would become ambiguous.
  expect([label(30), label(29), label(28), label(24), label(23), label(30, 2, 2025)]).toEqual(['Today', 'Yesterday', 'Saturday', 'Tuesday', 'March 23', 'March 30, 2025'])
  // The white space before PM may be a special one, so it's made plain before comparing. An
  // unreadable time becomes NaN and then an empty text.
  expect([clockTime(new Date(2026, 0, 1, 15, 5).toISOString()).replace(/\s/, ' '), clockTime('nonsense'), dayLabel(dayOf('nonsense'))]).toEqual(['3:05 PM', '', ''])
})

it('says days in the chosen language, whatever the device speaks', async () => {
  await loadLanguage('de')
  expect([24, 23].map(date => dayLabel(new Date(2026, 2, date).getTime(), now))).toEqual(['Dienstag', '23. März'])
  await loadLanguage('en-US')
})

it('makes links of addresses and of nothing else', () => {
  expect(textParts('<b> see https://a.example/x. or http://b.example\nhttp:// javascript:alert(1)')).toEqual([
    { text: '<b> see ' },
    { text: 'https://a.example/x.', href: 'https://a.example/x.' },
    { text: ' or ' },
    { text: 'http://b.example', href: 'http://b.example/' },
    { text: '\nhttp:// javascript:alert(1)' },
  ])
})

// Units change at 1024, so 1000 stays in bytes, and GB is the last of them however large the
// number.
it.each([[0, '0 B'], [1000, '1000 B'], [1536, '1.5 KB'], [1024 ** 2, '1 MB'], [1024 ** 3, '1 GB'], [2000 * 1024 ** 3, '2000 GB']])('%i bytes are %s', (bytes, text) => {
  expect(sizeText(bytes)).toBe(text)
})

// The first name is known by its ending alone, in capitals. The last is code by its ending, but
// its type matches the row for text, which comes earlier.
it.each([
  ['REPORT.PDF', 'application/octet-stream', 'pdf'],
  ['a.zip', 'application/zip', 'zip'],
  ['a.xlsx', 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet', 'xls'],
  ['a.json', 'application/json', 'code'],
  ['a.html', 'text/html', 'text'],
])('%s (%s) gets its icon', (name, type, icon) => {
  expect(attachmentIcon({ name, type })).toBe(`ph-file-${icon}-bold`)
})

it('keeps the place of a turned picture', () => {
  // Turned, it's 200 wide and 400 high; at the greatest height of 320 that leaves a width of 160.
  // The small one below isn't enlarged.
  expect(pictureSize({ properties: { width: 400, height: 200, orientation: 6 } })).toEqual({ width: '160px', aspectRatio: 0.5 })
  expect(pictureSize({ properties: { width: 40, height: 20 } })).toEqual({ width: '40px', aspectRatio: 2 })
})

it('says a message in one line', () => {
  const file = { name: 'photo.jpg' } as DriveFile
  expect([{ text: null, file }, { text: 'a', file }, { text: '', file: null }].map(messageSummary)).toEqual(['📎 photo.jpg', 'a', 'Message'])
})

it('counts reactions as people read them', () => {
  const chips = reactionChips({ reactionCounts: { '👍': 1, '🎉': 3, '😂': 2, '😮': 0 }, userReactions: ['🎉', '😂'] })
  expect(chips.map(({ emoji, title }) => `${emoji} ${title}`)).toEqual(['🎉 You and 2 others', '😂 You and 1 other', '👍 1 person reacted'])
})

it('follows reactions, each counted as the server says', () => {
  const message = { id: '1', reactionCounts: { '👍': 2 } } as any
  const news = { messageId: '1', userId: 'me', isMine: true, reaction: '🎉', reactionCounts: { '🎉': 1 } }
  // The news counts only 🎉, so the 👍 already held must survive the merge.
  const [given] = withNews([message], { type: 'reaction', body: news })
  expect(given).toMatchObject({ reactionCounts: { '👍': 2, '🎉': 1 }, userReactions: ['🎉'] })
  const [taken] = withNews([given!], { type: 'reactionRemoved', body: { ...news, reactionCounts: {} } })
  expect(taken).toMatchObject({ reactionCounts: { '👍': 2, '🎉': 0 }, userReactions: [] })
})
