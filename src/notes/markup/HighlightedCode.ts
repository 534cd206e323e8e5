import type { Token, TokenStream } from 'prismjs'
import type { VNodeArrayChildren } from 'vue'
import { h } from 'vue'
import { tokensOf } from './highlighter'

/** Draws the highlighter's tokens as elements: code comes from other people and is never HTML. */
export default function HighlightedCode({ code, language }: { code: string, language: string }) {
  return draw(tokensOf(code, language))
}

function draw(tokens: TokenStream): VNodeArrayChildren {
  return [tokens].flat().map(token => typeof token === 'string' ? token : drawToken(token))
}

function drawToken({ type, alias, content }: Token) {
  return h('span', { class: ['token', type, alias] }, draw(content))
}
