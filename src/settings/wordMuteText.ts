import type { MuteRule } from '@/core/api/records/account'
import { expressionOf } from '@/notes/card/wordMute'

/** Rules as people edit them: one a line, as words that must all appear or as /a regular expression/. */
export function muteRulesText(rules: MuteRule[]) {
  return rules.map(rule => typeof rule === 'string' ? rule : rule.join(' ')).join('\n')
}

/** Throws a `MuteRuleError` for a regular expression that is none. */
export function parseMuteRules(text: string): MuteRule[] {
  return text.split('\n').map(line => line.trim()).filter(Boolean).map((line, index) => {
    try {
      return expressionOf(line) ? line : line.split(/\s/)
    }
    catch (error) {
      throw new MuteRuleError(index + 1, String((error as Error).message))
    }
  })
}

export class MuteRuleError extends Error {
  constructor(readonly line: number, message: string) {
    super(message)
  }
}
