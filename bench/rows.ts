import type { Measure, Run } from './bench'
import { fileURLToPath } from 'node:url'
import { build } from 'vite'
import { medianOf } from './bench'

/** Mounting rows that follow their own width and the colour behind them, and the same rows without. */
export const rows: Measure = async ({ open }) => {
  const { page, close } = await open('/bare.html?limit=0')
  await page.addScriptTag({ content: await bundle('inPage/rows.ts') })
  const times: Run[] = await page.evaluate('mountRows()')
  await close()
  return [{ what: '500 rows with size, panel and border ÷ without', ...medianOf(times), unit: 'ms', most: 1.5 }]
}

async function bundle(file: string): Promise<string> {
  const result = await build({
    configFile: false,
    logLevel: 'warn',
    define: { 'process.env.NODE_ENV': '"production"' },
    build: {
      write: false,
      lib: { entry: fileURLToPath(new URL(file, import.meta.url)), formats: ['iife'], name: 'rows' },
    },
  })
  return [result].flat().flatMap(built => 'output' in built ? built.output : []).map(piece => piece.type === 'chunk' ? piece.code : '').join('')
}
