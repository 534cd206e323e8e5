import type { Bench, Measure, OpenPage } from './bench'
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
    for (let index = from; index < from + count; index++)
      await bench.instance.act(`person${index % 9 + 1}`, 'live-chat/create', { streamId, text: `Message ${index}.` })
    await page.getByText(`Message ${from + count - 1}.`).waitFor()
  })
  const yardstick = await timeOf(1, 100)
  await timeOf(101, 900)
  const client = await timeOf(1001, 100)
  await opened.close()
  return [{ what: 'Messages 1,001 to 1,100 of a live chat ÷ the first 100', client, yardstick, unit: 'ms', most: 2 }]
}

/** The picture goes on while the page asks again and again how the stream is doing. */
export const livePicture: Measure = async (bench) => {
  const opened = await openStream(bench)
  const seconds = await opened.page.locator('video').evaluate(async (video: HTMLVideoElement, seconds) => {
    while (video.currentTime < 1)
      await new Promise(requestAnimationFrame)
    let played = 0
    let last = video.currentTime
    const start = performance.now()
    while (performance.now() - start < seconds * 1000) {
      await new Promise(resolve => setTimeout(resolve, 100))
      // A jump to the live edge isn't playing.
      played += Math.min(0.2, Math.max(0, video.currentTime - last))
      last = video.currentTime
    }
    return { client: played, yardstick: (performance.now() - start) / 1000 }
  }, polls * pollSeconds)
  await opened.close()
  return [{ what: `Live picture played in ${polls * pollSeconds} s`, ...seconds, unit: 's', least: 0.97 }]
}
