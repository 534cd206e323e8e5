import type { Measure, Run } from './bench'
import { medianOf } from './bench'
import { bundle } from './inPage/bundle'

/** Mounting rows that follow their own width and the colour behind them, and the same rows without. */
export const rows: Measure = async ({ open }) => {
  const { page, close } = await open('/bare.html?limit=0')
  await page.addScriptTag({ content: await bundle('rows') })
  const times: Run[] = await page.evaluate('mountRows()')
  await close()
  return [{ what: '500 rows with size, panel and border ÷ without', ...medianOf(times), unit: 'ms', most: 1.5 }]
}
