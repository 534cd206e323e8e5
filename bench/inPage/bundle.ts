import { fileURLToPath } from 'node:url'
import { build } from 'vite'

/** One of the scripts beside this, with what it uses of the client, for a bare page. Its exports are global there. */
export async function bundle(name: string): Promise<string> {
  const pathOf = (path: string) => fileURLToPath(new URL(path, import.meta.url))
  const result = await build({
    configFile: false,
    logLevel: 'warn',
    resolve: { alias: { '@': pathOf('../../src') } },
    define: { 'process.env.NODE_ENV': '"production"' },
    build: {
      write: false,
      lib: { entry: pathOf(`${name}.ts`), formats: ['iife'], name },
    },
  })
  return [result].flat().flatMap(built => 'output' in built ? built.output : []).map(piece => piece.type === 'chunk' ? piece.code : '').join('')
}
