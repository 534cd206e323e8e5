import type { Plugin } from 'vite'
import { readFileSync } from 'node:fs'

// Each import takes the names of all files that the page consists of, styles too. Nobody needs them before the first screen.
const tables = ['core/router/routes.ts', 'core/router/settingsSections.ts', 'core/router/adminSections.ts', 'core/startup/loadAhead.ts']
const pageImport = /\bimport\('(@\/\w+\/pages\/[^']+)'\)/g
const listId = 'virtual:pages'

/** Moves the imports of pages out of the tables that everybody loads at the start, into a piece that comes with the first page. */
export function pageImports(): Plugin {
  const pages = [...new Set(tables.flatMap(file => Array.from(readFileSync(`src/${file}`, 'utf8').matchAll(pageImport), ([, page]) => page!)))]
  return {
    name: 'page-imports',
    apply: 'build',
    enforce: 'pre',
    resolveId: id => id === listId ? id : undefined,
    load: id => id === listId ? `export const pages = [${pages.map(page => `() => import('${page}')`)}]` : undefined,
    transform(code, id) {
      if (tables.some(file => id.endsWith(`/src/${file}`)))
        return `${code.replace(pageImport, (_, page) => `importPage(${pages.indexOf(page)})`)}\nconst importPage = (index: number) => import('${listId}').then(({ pages }) => pages[index]())`
    },
  }
}

export const isPageList = (id: string | null): boolean => id === listId
