/*
 * Maps a parsed tree to virtual nodes for `drawMarkup`, with `drawNodes` and `draw` calling each
 * other down the tree. The surroundings are handed on unchanged, while a single `moving` object is
 * shared by all levels and counted up by `drawFunction`. Each drawing of a text needs a fresh
 * counter, or earlier drawings would use up its share of movement. The caller reads the count only
 * afterwards, to know whether anything moves.
 */
import type { VNode, VNodeArrayChildren } from 'vue'
import type { MarkupProps } from './drawMarkup'
import type { FunctionArguments, OfmNode } from './parser/nodes'
import { defineAsyncComponent, h } from 'vue'
import { host } from '@/core/instance/address'
import { appLink } from '@/core/router/appLink'
import { $store } from '@/core/stores/preferences'
import { asText } from '@/core/text/asText'
import { drawEmoji } from '@/ui/emoji/drawEmoji'
import { functionLook, prefersReducedMotion } from './animatedFunctions'
import { drawLink } from './drawLink'
import { drawMention } from './drawMention'
import { drawUrl } from './drawUrl'

// Few texts have these.
const OvCode = defineAsyncComponent(() => import('./OvCode.vue'))
const OvFormula = defineAsyncComponent(() => import('./OvFormula.vue'))
const OvSearchLine = defineAsyncComponent(() => import('./OvSearchLine.vue'))
const OvSparkle = defineAsyncComponent(() => import('./OvSparkle.vue'))

/** So many functions of a text move. With hundreds of them the page would stand still. */
const mostMoving = 10

/**
 * Draws the tree of a text: every node as an element, or as a component if it has a life of its own, never as HTML.
 * `moving` counts the functions that move.
 */
export function drawNodes(nodes: readonly OfmNode[], surroundings: MarkupProps, moving: { count: number }): VNodeArrayChildren {
  // Text and functions may answer with arrays, which `flat` dissolves, so a text without markup
  // ends up as a single string in the array.
  return nodes.map(node => draw(node, surroundings, moving)).flat()
}

function draw(node: OfmNode, surroundings: MarkupProps, moving: { count: number }): VNodeArrayChildren | VNode {
  const { nowrap, author, customEmojis, isNote, currentNote } = surroundings
  // Children are drawn before their parent, so nested functions are counted first: in `$[spin
  // $[jelly a]]` the jelly takes its place before the spin.
  const inside = 'children' in node ? drawNodes(node.children, surroundings, moving) : []
  switch (node.type) {
    case 'text': return drawLines(node.props.text, nowrap)
    case 'bold': return h('b', inside)
    case 'strike': return h('del', inside)
    case 'italic': return h('i', { style: 'font-style: oblique' }, inside)
    case 'small': return h('small', { style: 'opacity: 0.7' }, inside)
    case 'center': return h('div', { style: 'text-align: center' }, inside)
    case 'quote': return h(nowrap ? 'span' : 'div', { class: 'quote' }, inside)
    case 'plain': return h('span', inside)
    case 'url': return drawUrl(node.props.url, currentNote)
    case 'link': return drawLink(node.props.url, inside)
    // `||` rather than `??`, so that an empty host of the author falls back to the instance's as
    // well.
    case 'mention': return drawMention({ username: node.props.username, host: node.props.host ?? (asText(author?.host) || host) })
    case 'hashtag': return drawHashtag(node.props.hashtag, isNote)
    case 'blockCode': return h(OvCode, node.props)
    case 'inlineCode': return h(OvCode, { code: node.props.code, inline: true })
    case 'emojiCode': return drawEmoji({ emoji: `:${node.props.name}:`, customEmojis })
    case 'unicodeEmoji': return drawEmoji({ emoji: node.props.emoji, customEmojis })
    case 'mathInline': return h(OvFormula, { formula: node.props.formula, block: false })
    case 'mathBlock': return h(OvFormula, { formula: node.props.formula, block: true })
    case 'search': return h(OvSearchLine, { query: node.props.query })
    case 'fn': return drawFunction(node.props.name, node.props.args, inside, moving)
  }
}

function drawLines(text: string, onOneLine?: boolean): VNodeArrayChildren {
  const lines = text.split(/\r\n?|\n/)
  // On one line the text stays one string. Otherwise empty lines leave only their breaks: `a\n\nb`
  // gives a, two breaks and b.
  return onOneLine
    ? [lines.join(' ')]
    : lines.flatMap((line, index) => index ? [h('br'), line] : [line]).filter(part => part !== '')
}

function drawHashtag(hashtag: string, isNote = true): VNode {
  const path = `${isNote ? '/tags/' : '/explore/tags/'}${encodeURIComponent(hashtag)}`
  return h('a', { class: 'hashtag', ...appLink(path) }, `#${hashtag}`)
}

function drawFunction(name: string, args: FunctionArguments, inside: VNodeArrayChildren, moving: { count: number }): VNodeArrayChildren | VNode {
  // Once ten are counted, further functions are drawn as if the reader had switched animations
  // off: of twelve spins the last two stand still in their boxes.
  const animated = $store.reactiveState.animatedOfm.value && moving.count < mostMoving
  const look = functionLook(name, args, { animated, running: animated && !prefersReducedMotion() })
  if (!look)
    return h('span', [`$[${name} `, ...inside, ']'])
  // Counts only what really moves. Flips, fonts and functions that were kept still carry no
  // `animation` and use up nothing.
  if (look.sparkles || look.style?.animation)
    moving.count++
  if (look.sparkles)
    return h(OvSparkle, () => inside)
  // Without a look to apply, the children join the surrounding nodes directly, as with a sparkle
  // that may not run.
  return look.style || look.class ? h('span', { style: look.style, class: look.class }, inside) : inside
}
