import type { Plugin } from 'vite'
import { appendFileSync, readFileSync } from 'node:fs'
import { join } from 'node:path'

const fileName = 'licenses.txt'
const iconFonts = ['@phosphor-icons/web', '@tabler/icons-webfont']

/** Puts `licenses.txt` beside the host page: whose work the client is made of, and under which terms. */
export function notices(): Plugin {
  return {
    name: 'notices',
    apply: 'build',
    // Vite names the packages whose scripts are in the build. Fonts and pictures are ours to add.
    config: () => ({ build: { license: { fileName } } }),
    writeBundle({ dir }) {
      const fonts = iconFonts.map((name) => {
        const read = (file: string) => readFileSync(join('node_modules', name, file), 'utf8')
        const { version, license } = JSON.parse(read('package.json'))
        return `\n## ${name} - ${version} (${license})\n\n${read('LICENSE').trim()}\n`
      })
      appendFileSync(join(dir!, fileName), `${fonts.join('')}
## Twemoji (CC-BY-4.0)

The emoji are drawn with Twemoji's graphics, copyright Twitter, Inc and other contributors,
licensed under CC-BY 4.0: https://creativecommons.org/licenses/by/4.0/
`)
    },
  }
}
