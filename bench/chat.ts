/*
 * Times a chat in three ways: opening it from the inbox, showing a live message and typing in its
 * composer, each against the same act with less on the page. All three use the same seeded
 * conversations, which the first of them to run puts into the instance. `openLong` gives a freshly
 * opened conversation and `loadMany` then grows it to 3,000 messages, so `liveMessages` has to
 * take its yardstick before that call.
 */
import type { Bench, Measure, OpenPage } from './bench'
import { newId } from '../instance/ids'
import { busyTime, inTurn, median } from './bench'
import { timeOfEvent } from './list'

const bubble = '[data-message-id]'
const long = { partner: 'person1', messages: 5000 }
const short = { partner: 'person2', messages: 50 }
const many = 3000
const letters = 100

/** Both conversations, the first time that one is asked for: a message every half an hour. */
function seedMessages({ instance }: Bench): void {
  const { db } = instance.world
  const idOf = (username: string) => instance.signIn(username)!.user.id
  // Any message already there ends the seeding, so measures that share an instance don't double
  // the conversations.
  if (db.messages.size)
    return
  for (const { partner, messages } of [long, short]) {
    const pair = [idOf('reader'), idOf(partner)]
    for (let index = 0; index < messages; index++) {
      // The highest index is the newest: of 5,000 messages, number 0 lies 150,000 minutes back and
      // number 4,999 only 30. `open` relies on this when it looks for the last number.
      const time = Date.now() - (messages - index) * 30 * 60_000
      // Every third message, from number 0 on, comes from the partner, the other two from the
      // reader.
      const [userId, recipientId] = index % 3 ? pair : pair.toReversed()
      db.messages.add({ id: newId(time), createdAt: new Date(time).toISOString(), userId: userId!, recipientId, text: `Message ${index} about nothing much`, isRead: true })
    }
  }
}

/** Opens a conversation from the inbox; gives the time from the click to its newest message. */
async function open({ page }: OpenPage, { partner, messages }: typeof long): Promise<number> {
  await page.getByRole('button', { name: `Message ${messages - 1} about` }).waitFor()
  return page.evaluate(async ({ partner, messages, bubble }) => {
    // The space after the number matters: without it, `Message 49` would also fit `Message 4999`,
    // which belongs to the other conversation in the same inbox.
    const button = [...document.querySelectorAll('button')].find(({ textContent }) => textContent.includes(`Message ${messages - 1} `))!
    const isShown = () => location.pathname.endsWith(partner) && [...document.querySelectorAll(bubble)].at(-1)?.textContent.includes(`Message ${messages - 1} `)
    const start = performance.now()
    button.click()
    while (!isShown())
      await new Promise(requestAnimationFrame)
    return performance.now() - start
  }, { partner, messages, bubble })
}

export const openChat: Measure = async (bench) => {
  seedMessages(bench)
  const opened = await bench.open('/my/messaging')
  const timeToOpen = (chat: typeof long) => async () => {
    // Loading the inbox lies outside the measured time, and drops whatever the page before held in
    // memory.
    await opened.page.goto('/my/messaging')
    return open(opened, chat)
  }
  // The first time, the page's code is fetched and compiled.
  await timeToOpen(long)()
  const { client, yardstick } = await inTurn(9, timeToOpen(long), timeToOpen(short))
  await opened.close()
  return [{ what: `Opening a chat of ${long.messages} messages ÷ of ${short.messages}`, client, yardstick, unit: 'ms', most: 1.2 }]
}

async function openLong(bench: Bench): Promise<OpenPage> {
  seedMessages(bench)
  const opened = await bench.open(`/my/messaging/${long.partner}`)
  await opened.page.locator(bubble).first().waitFor()
  return opened
}

async function loadMany({ page }: OpenPage): Promise<void> {
  await page.evaluate(async ({ many, bubble }) => {
    // Ends only once enough bubbles stand there, so `many` must not exceed the length of the long
    // conversation. While the button is disabled, a turn just waits for the next frame.
    while (document.querySelectorAll(bubble).length < many) {
      [...document.querySelectorAll('button')].find(({ textContent, disabled }) => !disabled && textContent.includes('Load older'))?.click()
      await new Promise(requestAnimationFrame)
    }
  }, { many, bubble })
  await page.waitForTimeout(500)
}

export const liveMessages: Measure = async (bench) => {
  const opened = await openLong(bench)
  const userId = bench.instance.signIn('reader')!.user.id
  const timeOfMessage = async () => {
    const times: number[] = []
    for (let run = 0; run < 9; run++)
      times.push(await timeOfEvent(opened.page, 'a live message', () => bench.instance.act(long.partner, 'messaging/messages/create', { userId, text: 'a live message' })))
    return median(times)
  }
  const yardstick = await timeOfMessage()
  await loadMany(opened)
  const client = await timeOfMessage()
  await opened.close()
  return [{ what: `A live message with ${many} loaded ÷ with ${short.messages}`, client, yardstick, unit: 'ms', most: 1.5 }]
}

export const chatTyping: Measure = async (bench) => {
  const chat = await openLong(bench)
  await loadMany(chat)
  const bare = await openLong(bench)
  await bare.page.setContent('<textarea style="width: 600px; height: 100px"></textarea>')
  const timeIn = (opened: OpenPage) => async () => {
    const field = opened.page.locator('textarea')
    await field.fill('')
    // `abcd ` twenty times makes 100 keys, so the division gives the main thread's work for one of
    // them; the pauses between keys count only as far as the page works in them.
    return await busyTime(opened, () => field.pressSequentially('abcd '.repeat(letters / 5), { delay: 30 })) / letters
  }
  const { client, yardstick } = await inTurn(5, timeIn(chat), timeIn(bare))
  await chat.close()
  await bare.close()
  return [{ what: `A letter in the composer with ${many} messages ÷ in a bare field`, client, yardstick, unit: 'ms', most: 2 }]
}
