import type { Measure, Run } from './bench'
import { medianOf } from './bench'
import { bundle } from './inPage/bundle'

/** A loop in LumiScript, and the same in JavaScript that awaits a function in each turn. */
export const scripts: Measure = async ({ open }) => {
  const { page, close } = await open('/bare.html?limit=0')
  await page.addScriptTag({ content: await bundle('scripts') })
  const times: Run[] = await page.evaluate('countBothWays()')
  await close()
  return [{ what: '100,000 turns of a script ÷ of plain JavaScript', ...medianOf(times), unit: 'ms', most: 20 }]
}
