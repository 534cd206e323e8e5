/*
 * Measures the page of a running stream in two ways: whether chat messages stay as cheap after the
 * first thousand, and whether its video plays as steadily as one without a client around it. Both
 * begin with openStream, which creates the stream and sets it live in the instance's data before
 * the page opens.
 */
import type { Bench, Measure, OpenPage } from './bench'
import { fileURLToPath } from 'node:url'
import { busyTime } from './bench'

const polls = 3
const pollSeconds = 30

async function openStream({ instance, open }: Bench): Promise<OpenPage & { streamId: string }> {
  const { db } = instance.world
  const { id: streamId } = await instance.act('person1', 'live/create', { title: 'By the sea', autoPost: false })
  db.liveStreams.get(streamId)!.isActive = true
  db.people.find(({ username }) => username === 'person1')!.isLive = true
  return { ...await open('/@person1/live'), streamId }
}

/** The chat keeps only what somebody can still read back to. */
export const liveChat: Measure = async (bench) => {
  const opened = await openStream(bench)
  const { page, streamId } = opened
  await page.getByText('No messages yet').waitFor()
  const timeOf = async (from: number, count: number) => busyTime(opened, async () => {
    // Messages go out one after another, numbered from the given start. The full stop in the text
    // keeps a search for "Message 100." from finding "Message 1000."
    for (let index = from; index < from + count; index++)
      await bench.instance.act(`person${index % 9 + 1}`, 'live-chat/create', { streamId, text: `Message ${index}.` })
    await page.getByText(`Message ${from + count - 1}.`).waitFor()
  })
  const yardstick = await timeOf(1, 100)
  // Fills the chat up to message 1,000; its time is thrown away.
  await timeOf(101, 900)
  const client = await timeOf(1001, 100)
  await opened.close()
  return [{ what: 'Messages 1,001 to 1,100 of a live chat ÷ the first 100', client, yardstick, unit: 'ms', most: 2 }]
}

/** The picture goes on while the page asks again and again how the stream is doing. */
export const livePicture: Measure = async (bench) => {
  const opened = await openStream(bench)
  const bare = await opened.page.context().newPage()
  await bare.addScriptTag({ path: fileURLToPath(new URL('../node_modules/hls.js/dist/hls.min.js', import.meta.url)) })
  await bare.evaluate((url) => {
    const video = document.body.appendChild(document.createElement('video'))
    // Browsers let a muted video start without a gesture from the reader.
    video.muted = true
    const stream = new (globalThis as any).Hls()
    stream.loadSource(url)
    stream.attachMedia(video)
    return video.play()
  }, `${bench.instance.url}/playback/bare.m3u8`)
  // Both videos play during the same 90 seconds, so a slow spell of the machine meets both.
  const [client, yardstick] = await Promise.all([opened.page, bare].map(page => page.locator('video').evaluate(secondsPlayed, polls * pollSeconds)))
  await opened.close()
  return [{ what: `Live picture played in ${polls * pollSeconds} s ÷ a bare video`, client: client!, yardstick, unit: 's', least: 0.97 }]
}

/** Runs in the page, from the moment when its picture moves. */
async function secondsPlayed(element: Element, seconds: number): Promise<number> {
  const video = element as HTMLVideoElement
  const next = () => new Promise(resolve => setTimeout(resolve, 100))
  // A readyState of 3 means there is data to play on from the current position; loading time stays
  // out of the result.
  while (video.paused || video.readyState < 3)
    await next()
  let played = 0
  let last = video.currentTime
  const end = performance.now() + seconds * 1000
  while (performance.now() < end) {
    await next()
    const step = video.currentTime - last
    // A jump to the newest picture isn't playing.
    if (step > 0 && step < 1)
      played += step
    // Moves on even after a jump: from 10 to 15 seconds adds nothing, and the next step counts
    // from 15.
    last = video.currentTime
  }
  return played
}
