/*
 * Checks the texts for angle and shift, the search for a worn decoration and the grouping, in
 * English because the group without a category takes its name from the catalogue.
 */
import { beforeAll, expect, it } from 'vitest'
import { loadLanguage } from '@/locales/i18n'
import { angleText, findPlacement, groupDecorations, shiftText } from './placement'

beforeAll(() => loadLanguage('en-US'))

it('says by how much a decoration is turned and shifted', () => {
  expect([0.5, -0.5, -0.275, 0.275].map(angleText)).toEqual(['180°', '-180°', '-99°', '99°'])
  // 17.5 is cut down to 17.
  expect([-0.25, 0.175].map(shiftText)).toEqual(['-25%', '17%'])
})

it('finds what is changed, wherever other windows have left it', () => {
  const worn = ['a', 'b', 'a'].map(id => ({ id, url: '' }))
  // The second 'a' is found at its own index, not at 0; 'b' is asked for at 2 but stands at 1.
  expect([findPlacement(worn, 2, 'a'), findPlacement(worn, 2, 'b'), findPlacement(worn, 3, 'c')]).toEqual([2, 1, -1])
})

it('groups decorations, and puts those without a category last', () => {
  const deco = (name: string, category?: string | null) => ({ id: name, name, url: '', category })
  // 'd' has an empty category and joins 'c' under 'Other', which comes after 'Zoo' in spite of the
  // alphabet.
  const groups = groupDecorations([deco('b', 'Zoo'), deco('d', ''), deco('c', 'Other'), deco('a', 'Zoo'), deco('e', 'Hats')])
  expect(groups.map(([category, decorations]) => [category, decorations.map(({ name }) => name).join('')])).toEqual([['Hats', 'e'], ['Zoo', 'ab'], ['Other', 'cd']])
})
