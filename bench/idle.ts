import type { Measure, OpenPage } from './bench'

const seconds = 5

/** A page that nobody touches has nothing to do, however many fields stand on it. */
export const idlePage: Measure = async (bench) => {
  const form = await bench.open('/settings/profile')
  await form.page.getByRole('button', { name: 'Edit profile fields' }).click()
  const add = form.page.getByRole('button', { name: 'Add', exact: true })
  while (await add.isEnabled())
    await add.click()
  const fields = await form.page.locator('input, textarea, select, [role=combobox]').count()
  const withFields = await layoutsOf(form)
  await form.close()

  const empty = await bench.open('/bare.html?limit=0')
  const withNone = await layoutsOf(empty)
  await empty.close()
  return [{ what: `Layouts in ${seconds} s with ${fields} fields ÷ an empty page`, client: withFields, yardstick: withNone, unit: '', most: 1.2 }]
}

async function layoutsOf({ page, devtools }: OpenPage): Promise<number> {
  const total = async () => (await devtools.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'LayoutCount')!.value
  await devtools.send('Performance.enable')
  // What opening the page has set going comes to its end.
  await page.waitForTimeout(2000)
  const before = await total()
  // Two layouts a second are there in any case, so that there is something to compare with.
  await page.evaluate(seconds => new Promise<void>((resolve) => {
    let left = 2 * seconds
    const timer = setInterval(() => {
      document.body.style.paddingBottom = `${left % 2}px`
      void document.body.offsetHeight
      if (!--left) {
        clearInterval(timer)
        resolve()
      }
    }, 500)
  }), seconds)
  return await total() - before
}
