/*
 * Compares opening the tab of 5,000 emoji with adding 5,000 bare pictures to the same page. Each
 * timing clears up after itself, by going back to the other tab or by removing its list, so the
 * two can alternate through `inTurn`. The emoji are set up before the page opens and restored
 * after it closes.
 */
import type { Measure } from './bench'
import { inTurn } from './bench'
import { useEmoji } from './picker'

const count = 5000

/** From the click on the tab to its first frame, and the same for as many pictures with nothing around them. */
export const emojiTab: Measure = async (bench) => {
  const restore = useEmoji(bench, count)
  const { page, close } = await bench.open('/about')
  const emojiTab = page.getByRole('tab', { name: 'Custom emoji' })
  await emojiTab.waitFor()

  const timeOfTab = async () => {
    const time = await emojiTab.evaluate(async (tab) => {
      const start = performance.now()
      ;(tab as HTMLElement).click()
      while (!document.querySelector('main img[loading=lazy]'))
        await new Promise(requestAnimationFrame)
      // A timer set within a frame callback runs once that frame's own work is done. The yardstick
      // ends the same way, so both include the layout of their frame.
      await new Promise(shown => requestAnimationFrame(() => setTimeout(shown)))
      return performance.now() - start
    })
    await page.getByRole('tab', { name: 'Overview' }).click()
    await page.getByText('Administrator').waitFor()
    return time
  }
  const timeOfPictures = () => page.evaluate(async ({ count, url }) => {
    const start = performance.now()
    const list = document.createElement('div')
    list.append(...Array.from({ length: count }, () => Object.assign(new Image(42, 42), { loading: 'lazy', src: url })))
    document.body.prepend(list)
    await new Promise(shown => requestAnimationFrame(() => setTimeout(shown)))
    const time = performance.now() - start
    list.remove()
    return time
  }, { count, url: bench.instance.world.meta.emojis[0]!.url })

  const { client, yardstick } = await inTurn(7, timeOfTab, timeOfPictures)
  await close()
  restore()
  return [{ what: `Emoji tab with ${count.toLocaleString('en')} emoji ÷ a bare list of pictures`, client, yardstick, unit: 'ms', most: 1 }]
}
