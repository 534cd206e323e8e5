import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { lightBaseTheme } from '@/core/theme/baseThemes'

const shared = readFileSync('src/ui/base.css', 'utf8')
const components = import.meta.glob<string>('../**/*.vue', { query: '?raw', import: 'default', eager: true })

// Everything inside the component would take the new value: dialogs have lost the edges of their fields that way.
it('no component gives a variable of the theme or of the shared looks another value', () => {
  const taken = new Set([...Object.keys(lightBaseTheme.props), ...[...shared.matchAll(/^ +--(\w+):/gm)].map(([, name]) => name)])
  const clashes = Object.entries(components).flatMap(([path, source]) =>
    [...source.matchAll(/--(\w+)(?=: |': )/g)].filter(([, name]) => taken.has(name)).map(([name]) => `${path} ${name}`))
  expect(taken).toContain('edge')
  expect(clashes).toEqual([])
})
