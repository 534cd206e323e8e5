import type { Bench, Measure } from './bench'
import { inTurn, timeOfNotes } from './bench'

/** Opening the reaction picker and typing one letter, with few and with many custom emoji. */
export const picker: Measure = async (bench) => {
  const { client, yardstick } = await inTurn(5, () => timeWith(bench, 5000), () => timeWith(bench, 50))
  return [{ what: 'Picker with 5,000 custom emoji ÷ with 50', client, yardstick, unit: 'ms', most: 2 }]
}

/** Gives the instance so many custom emoji; the function that it returns brings back the usual ones. */
export function useEmoji({ instance }: Bench, count: number): () => void {
  const { meta } = instance.world
  const usual = meta.emojis
  const [sample] = usual
  meta.emojis = Array.from({ length: count }, (_, index) =>
    ({ ...sample!, id: `e${index}`, name: `emoji_${index}`, category: `Group ${index % 20}` }))
  return () => meta.emojis = usual
}

async function timeWith(bench: Bench, count: number): Promise<number> {
  const restore = useEmoji(bench, count)
  const opened = await bench.open('/')
  await timeOfNotes(opened, 10)
  // The first time loads the picker's code, which isn't the question.
  const react = opened.page.getByRole('button', { name: 'Reaction' }).first()
  await react.click()
  await opened.page.getByPlaceholder('Search').waitFor()
  await opened.page.keyboard.press('Escape')
  await opened.page.getByPlaceholder('Search').waitFor({ state: 'hidden' })

  const button = await react.elementHandle()
  const time = await opened.page.evaluate(async (button) => {
    const nextFrame = () => new Promise(requestAnimationFrame)
    const start = performance.now()
    ;(button as HTMLElement).click()
    const field = document.querySelector<HTMLInputElement>('input[type="search"][data-prevent-emoji-insert]')!
    while (!field.checkVisibility())
      await nextFrame()
    field.value = 'e'
    field.dispatchEvent(new Event('input', { bubbles: true }))
    await nextFrame()
    await nextFrame()
    return performance.now() - start
  }, button)
  await opened.close()
  restore()
  return time
}
