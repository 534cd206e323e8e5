import type { Plugin } from 'vite'
import { readFileSync } from 'node:fs'
import { posix } from 'node:path'

// Each import takes the names of all files that the page or popup consists of, styles too. Nobody needs them before the first screen.
const tables = ['/src/app/routes.ts', '/src/app/popups.ts', '/src/app/loadAhead.ts', '/src/settings/settingsSections.ts', '/src/admin/adminSections.ts']
const listId = 'virtual:pages'

/** Replaces each `import()` of a table. One that this can't read would stay behind unseen, and make the start heavier. */
function replaceImports(table: string, code: string, replace: (page: string) => string): string {
  return code.replace(/\bimport\((.*?)\)/g, (text, source: string) => {
    const [, path] = source.match(/^'([@.]\S*)'$/) ?? []
    if (!path)
      throw new Error(`${table} lists what is loaded later, each as import('path'), and not as ${text}.`)
    return replace(path.startsWith('@') ? path.replace('@', '/src') : posix.join(table, '..', path))
  })
}

/** Moves the imports of pages and popups out of the tables that everybody loads at the start, into a piece that comes with the first page. */
export function pageImports(): Plugin {
  const pages = new Set<string>()
  for (const table of tables)
    replaceImports(table, readFileSync(`.${table}`, 'utf8'), page => String(pages.add(page)))
  const list = [...pages]
  return {
    name: 'page-imports',
    apply: 'build',
    enforce: 'pre',
    resolveId: id => id === listId ? id : undefined,
    load: id => id === listId ? `export const pages = [${list.map(page => `() => import('${page}')`)}]` : undefined,
    transform(code, id) {
      const table = tables.find(table => id.endsWith(table))
      if (table)
        return `${replaceImports(table, code, page => `importPage(${list.indexOf(page)})`)}\nconst importPage = (index: number) => import('${listId}').then(({ pages }) => pages[index]())`
    },
  }
}

export const isPageList = (id: string | null): boolean => id === listId
