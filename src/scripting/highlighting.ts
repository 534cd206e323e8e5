/*
 * Colours LumiScript in the CodeMirror editor, without the language's parser. `token` names a
 * style for each piece of a line: it tries texts and spaces first, then `patterns`. The highlight
 * style turns these names, by way of tags, into CSS variables. From one line to the next only the
 * quote of an open text is remembered.
 */
import type { StringStream } from '@codemirror/language'
import { HighlightStyle, StreamLanguage, syntaxHighlighting } from '@codemirror/language'
import { tags } from '@lezer/highlight'

interface TokenState {
  /** The quote of the text around it, which may go over several lines. */
  quote?: string
}

function readText(stream: StringStream, state: TokenState): string {
  for (let character = stream.next(); character; character = stream.next()) {
    if (character === '\\' && stream.peek() === state.quote) {
      stream.next()
    }
    else if (character === state.quote) {
      state.quote = undefined
      break
    }
  }
  return 'string'
}

/**
 * The first match wins, so the order counts: `yes` and `Ov:api` have to be tried before plain
 * names, `//` and the sign of `-5` before operators.
 */
const patterns: [RegExp, string | null][] = [
  [/\/\/.*/, 'comment'],
  [/###/, 'meta'],
  [/[+-]?\d+/, 'number'],
  [/(?:yes|no|_)\b/, 'atom'],
  [/[#$@][A-Z_]\w*/i, 'definition'],
  [/[A-Z_]\w*(?::\w+)+/i, 'namespace'],
  [/[A-Z_]\w*/i, null],
  [/[^\w\s"`()[\]{},;]+/, 'operator'],
]

const lumiScript = StreamLanguage.define<TokenState>({
  startState: () => ({}),
  token(stream, state) {
    if (state.quote)
      return readText(stream, state)
    if (stream.eatSpace())
      return null
    if (stream.match(/["`]/)) {
      state.quote = stream.current()
      return readText(stream, state)
    }
    const pattern = patterns.find(([pattern]) => stream.match(pattern))
    // Brackets and the like match no pattern. One character is taken all the same, since
    // CodeMirror throws when a token doesn't move the stream on.
    if (!pattern)
      stream.next()
    return pattern?.[1] ?? null
  },
  languageData: { commentTokens: { line: '//' }, closeBrackets: { brackets: ['(', '[', '{', '"', '`'] } },
  tokenTable: { definition: tags.definition(tags.variableName) },
})

/** Colours for programs, in the editor. */
export const lumiScriptHighlighting = [
  lumiScript,
  syntaxHighlighting(HighlightStyle.define([
    { tag: tags.comment, color: 'var(--weak)', fontStyle: 'italic' },
    { tag: tags.string, color: 'var(--success)' },
    { tag: [tags.number, tags.atom], color: 'var(--hashtag)' },
    { tag: tags.namespace, color: 'var(--link)' },
    { tag: tags.definition(tags.variableName), fontWeight: 'bold' },
    { tag: [tags.operator, tags.meta], color: 'var(--accent)' },
  ])),
]
