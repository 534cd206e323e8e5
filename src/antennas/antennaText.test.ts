/*
 * Pins down how an antenna's lists are split and joined again.
 */
import { expect, it } from 'vitest'
import { keywordsIn, textOfKeywords, usersIn } from './antennaText'

it('reads a line for each alternative and keeps what stands between blanks', () => {
  expect(keywordsIn(' river boat \n tea ')).toEqual([['river', 'boat'], ['tea']])
  expect(keywordsIn('river  boat')).toEqual([['river', '', 'boat']])
  // The ideographic space separates words as well, since \s matches it.
  expect(keywordsIn('川　船')).toEqual([['川', '船']])
  expect(textOfKeywords(keywordsIn('river  boat\ntea'))).toBe('river  boat\ntea')
  expect([keywordsIn(''), usersIn('')]).toEqual([[['']], ['']])
})
