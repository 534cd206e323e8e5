/*
 * Pins down how an ad is drawn by place, weight and muting, with a fixed number in place of
 * chance.
 */
import { expect, it } from 'vitest'
import { chooseAd } from './chooseAd'

const ad = (id: string, place: string, ratio: number) => ({ id, place, ratio, url: '', imageUrl: '' })
/**
 * For `horizontal` the weights 1 and 3 add up to 4, so `light` has the draws up to 1/4 = 0.25 and
 * `heavy` those above.
 */
const ads = [ad('light', 'horizontal', 1), ad('heavy', 'horizontal', 3), ad('square', 'square', 1), ad('idle', 'vertical', 0)]

// Muting, place and weight are preferences: when they would leave nothing to draw, an ad is still
// expected.
it.each([
  { why: 'a draw below the first weight', places: ['horizontal'], muted: [], random: 0.2, id: 'light' },
  { why: 'the border, which belongs to the earlier one', places: ['horizontal'], muted: [], random: 0.25, id: 'light' },
  { why: 'a draw above it', places: ['horizontal'], muted: [], random: 0.26, id: 'heavy' },
  { why: 'a muted one', places: ['horizontal'], muted: ['light'], random: 0, id: 'heavy' },
  { why: 'nothing but muted ones', places: ['horizontal'], muted: ['light', 'heavy'], random: 0.6, id: 'heavy' },
  { why: 'a place without ads', places: ['horizontal-big'], muted: [], random: 0.9, id: 'square' },
  { why: 'a place whose ads weigh nothing', places: ['vertical'], muted: [], random: 0.9, id: 'idle' },
])('draws by place and weight: $why', ({ places, muted, random, id }) => {
  expect(chooseAd(ads, places, muted, () => random)?.id).toBe(id)
})

it('draws nothing where there is nothing', () => {
  expect(chooseAd([], ['horizontal'], [])).toBeUndefined()
})
