import type { Plugin } from 'vite'
import { darkBaseTheme, lightBaseTheme } from '../src/core/theme/baseThemes.ts'
import { compileTheme } from '../src/themes/compileTheme.ts'

/** Puts the colours of the base themes into the host page: most people never choose others. */
export function baseColours(): Plugin {
  return {
    name: 'base-colours',
    transformIndexHtml: () => [{
      tag: 'style',
      injectTo: 'head',
      children: `:root { color-scheme: light; ${variablesOf(lightBaseTheme)} } @media (prefers-color-scheme: dark) { :root { color-scheme: dark; ${variablesOf(darkBaseTheme)} } }`,
    }],
  }
}

function variablesOf(theme: typeof lightBaseTheme): string {
  return Object.entries(compileTheme(theme)).map(([name, value]) => `--${name}: ${value};`).join(' ')
}
