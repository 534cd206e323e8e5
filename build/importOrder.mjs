import { dirname, join, relative } from 'node:path'

/** The folders of `src/`, from the top down. Those of one row may use each other. */
const rows = [
  ['app'],
  ['shells'],
  [
    'about',
    'admin',
    'ads',
    'antennas',
    'apps',
    'auth',
    'channels',
    'chat',
    'clips',
    'compose',
    'dialogs',
    'drive',
    'explore',
    'gallery',
    'game',
    'live',
    'notes',
    'notifications',
    'pages',
    'plugins',
    'scripting',
    'settings',
    'stories',
    'themes',
    'timeline',
    'users',
    'widgets',
  ],
  ['ui'],
  ['core', 'locales'],
]

const src = join(import.meta.dirname, '../src')

/** The row of a file; what stands in `src/` itself puts the rest together, and so lies above it. */
function rowOf(file) {
  const [folder, ...rest] = relative(src, file).split('/')
  return rest.length ? rows.findIndex(row => row.includes(folder)) : -1
}

/**
 * Imports run downwards, and those of types do, too: who reads a folder needs to know only what lies below it.
 * That holds for `import()`, too: what a row opens from above, it opens by its name. Tests may put anything together.
 */
export const importOrder = {
  create({ filename, report }) {
    const [folder] = relative(src, filename).split('/')
    if (folder === '..' || filename.endsWith('.test.ts'))
      return {}

    function check({ source }) {
      if (!/^(?:@\/|\.)/.test(source?.value))
        return
      const imported = source.value.startsWith('@/') ? join(src, source.value.slice(2)) : join(dirname(filename), source.value)
      if (rowOf(imported) < rowOf(filename))
        report({ node: source, message: `Imports run downwards, and this one runs up from ${folder}/. Move the shared piece down, or open a popup by its name (src/app/popups.ts).` })
    }

    return {
      Program(node) {
        if (filename !== join(src, folder) && rowOf(filename) < 0)
          report({ node, message: `Give src/${folder}/ its place in build/importOrder.mjs.` })
      },
      ImportDeclaration: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
      ImportExpression: check,
      TSImportType: check,
    }
  },
}
