/*
 * Checks how the text of mute rules is read and written, and which line an error names.
 */
import { expect, it } from 'vitest'
import { MuteRuleError, muteRulesText, parseMuteRules } from './wordMuteText'

it('reads rules line by line, and writes them again', () => {
  // A wide space parts words too, and a lone slash is a word.
  const rules = [['two', 'words'], ['犬', '猫'], '/reg(ular)? exp/i', ['/']]
  expect(parseMuteRules('\n  two words \n\n犬　猫\n/reg(ular)? exp/i\n/\n')).toEqual(rules)
  expect(parseMuteRules(muteRulesText(rules))).toEqual(rules)
})

it.each(['/(/', '/a/xyz'])('tells in which line %s is no regular expression', (wrong) => {
  const error = (() => {
    try {
      parseMuteRules(`fine\n\n${wrong}`)
    }
    catch (error) {
      return error
    }
  })()
  expect(error).toBeInstanceOf(MuteRuleError)
  // Empty lines are dropped before counting, so 'fine' is 1 and this is 2.
  expect(error).toMatchObject({ line: 2 })
})
