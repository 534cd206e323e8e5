/*
 * Types letters into a Page whose blocks repeat the input's text and into a bare input, by turns,
 * and reports the difference. Each letter gets a fresh listener in the page, which must be in
 * place before the key is pressed.
 */
import type { Page } from '@playwright/test'
import type { Measure } from './bench'
import { medianOf } from './bench'

const blocks = 200
const letters = 60

/** What 200 blocks that show a reader's words add to each letter, from the key to the screen. */
export const pageInputs: Measure = async ({ instance, open }) => {
  instance.addUser({ username: 'author' })
  await instance.act('author', 'pages/create', {
    title: 'Echo',
    name: 'echo',
    summary: null,
    font: 'sans-serif',
    script: '',
    alignCenter: false,
    hideTitleWhenPinned: false,
    isPublic: true,
    eyeCatchingImageId: null,
    variables: [],
    content: [
      { id: 'input', type: 'textInput', name: 'words', text: 'Words' },
      ...Array.from({ length: blocks }, (_, index) => ({ id: String(index), type: 'text' as const, text: `You say {words}, **${index}** times.` })),
    ],
  })
  const [client, bare] = [await open('/@author/pages/echo'), await open('/')]
  await client.page.getByLabel('Words').focus()
  await bare.page.setContent('<input autofocus>')
  await bare.page.locator('input').focus()
  const runs = []
  for (let i = 0; i < letters; i++)
    runs.push({ client: await timeOfLetter(client.page), yardstick: await timeOfLetter(bare.page) })
  await Promise.all([client.close(), bare.close()])
  const { client: time, yardstick } = medianOf(runs)
  // A difference rather than a ratio, since the limit is about one frame at 60 Hz.
  return [{ what: 'A letter that 200 blocks of a Page show, less a bare one', client: time - yardstick, unit: 'ms', most: 16 }]
}

/** Milliseconds from the key to the end of the frame that shows its letter. */
async function timeOfLetter(page: Page): Promise<number> {
  await page.bringToFront()
  // The promise is wrapped in an object because a bare one would be awaited here, before any key
  // is pressed.
  const time = await page.evaluateHandle(() => ({
    passed: new Promise<number>(resolve => addEventListener('keydown', () => {
      const start = performance.now()
      requestAnimationFrame(() => {
        // The message arrives as a task of its own, after the frame's callbacks and rendering,
        // whereas the callback alone would leave out layout and painting.
        const { port1, port2 } = new MessageChannel()
        port1.onmessage = () => resolve(performance.now() - start)
        port2.postMessage(null)
      })
    }, { capture: true, once: true })),
  }))
  await page.keyboard.press('a')
  return time.evaluate(({ passed }) => passed)
}
