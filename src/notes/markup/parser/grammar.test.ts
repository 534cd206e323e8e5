/*
 * Builds a second, slower reader of the markup from small rule functions and compares its trees
 * with those of `parse` on 1500 generated texts. A rule gets the text, a place and a state, and
 * returns a value with the place after it, or null. Combinators such as `sequence`, `first` and
 * `many` make large rules of small ones, and the key order of the `rules` record decides which
 * construct is tried first. Rules yield nodes and plain strings mixed, so `joined` has to merge
 * the strings into text nodes before trees can be compared.
 */
import type { OfmNode } from './nodes'
import twemoji from '@twemoji/parser/dist/lib/regex'
import { expect, it } from 'vitest'
import { BOLD, CENTER, CODE_BLOCK, EMOJI_CODE, FN, HASHTAG, INLINE_CODE, ITALIC, LINK, MATH_BLOCK, MATH_INLINE, MENTION, N_URL, PLAIN, QUOTE, SEARCH, SMALL, STRIKE, TEXT, UNI_EMOJI } from './nodes'
import { parse } from './parse'

// The grammar written down as it is meant: rules that are tried in their order, with nothing remembered.
// It takes forever on some texts, but whatever it says is right, and `parse` must say the same.

interface State { depth: number, nestLimit: number, inLabel: boolean }
/**
 * Null means that the rule doesn't apply here. A match may also be empty, with `end` equal to the
 * place where it began, as `optional` and `not` give it.
 */
type Match<T> = { value: T, end: number } | null
type Rule<T = any> = (text: string, index: number, state: State) => Match<T>

function regexp(expression: RegExp): Rule<string> {
  // The sticky flag ties a match to exactly `lastIndex`, while a lookbehind still sees what stands
  // before it. The copy is shared by all calls of the rule, so the place is set anew each time.
  const sticky = new RegExp(expression.source, `${expression.flags}y`)
  return (text, index) => {
    sticky.lastIndex = index
    const match = sticky.exec(text)
    return match && { value: match[0], end: sticky.lastIndex }
  }
}
const literal = (value: string): Rule<string> => (text, index) => text.startsWith(value, index) ? { value, end: index + value.length } : null
function map<T, U>(rule: Rule<T>, change: (value: T) => U): Rule<U> {
  return (text, index, state) => {
    const match = rule(text, index, state)
    return match && { value: change(match.value), end: match.end }
  }
}
/**
 * All or nothing: one rule that fails discards what the others read. The value has one entry for
 * each rule, null for an `optional` that found nothing, so positions such as `value[4]` below stay
 * fixed.
 */
function sequence(...rules: Rule[]): Rule<any[]> {
  return (text, index, state) => {
    const value = []
    for (const rule of rules) {
      const match = rule(text, index, state)
      if (!match)
        return null
      value.push(match.value)
      index = match.end
    }
    return { value, end: index }
  }
}
function first(...rules: Rule[]): Rule {
  return (text, index, state) => {
    for (const rule of rules) {
      const match = rule(text, index, state)
      if (match)
        return match
    }
    return null
  }
}
/**
 * Repeats until the rule fails or the text ends. The rule has to consume something, since an empty
 * match would repeat without end. With `least` 0 the result is never null, which the `!` after
 * such calls relies on.
 */
function many(rule: Rule, least = 1): Rule<any[]> {
  return (text, index, state) => {
    const value = []
    while (index < text.length) {
      const match = rule(text, index, state)
      if (!match)
        break
      value.push(match.value)
      index = match.end
    }
    return value.length < least ? null : { value, end: index }
  }
}
const optional = (rule: Rule): Rule => (text, index, state) => rule(text, index, state) ?? { value: null, end: index }
/**
 * Looks ahead only: success leaves the place where it was.
 */
const not = (rule: Rule): Rule => (text, index, state) => rule(text, index, state) ? null : { value: null, end: index }
/**
 * Gives the text that was read and drops the values that the inner rules made of it.
 */
function raw(rule: Rule): Rule<string> {
  return (text, index, state) => {
    const match = rule(text, index, state)
    return match && { value: text.slice(index, match.end), end: match.end }
  }
}
const until = (stop: Rule, item: Rule) => map(sequence(not(stop), item), ([, value]) => value)
/**
 * The rule is looked up when it is called, not when it is declared, so rules can refer to
 * themselves and to the record that is filled further down.
 */
const later = (rule: () => Rule): Rule => (...place) => rule()(...place)

/**
 * One UTF-16 unit, not one visible character. Halves of a pair that are read one after the other
 * come together again in `joined`.
 */
const anyCharacter = regexp(/[\s\S]/)

/** A construct that is opened stays: if it doesn't go on as it should, what was read is text. */
function opened(open: string, ...rest: Rule[]): Rule {
  return (text, start, state) => {
    if (!text.startsWith(open, start))
      return null
    const value = []
    let end = start + open.length
    for (const rule of rest) {
      const match = rule(text, end, state)
      // With `**a` at the end of a text, the items are read but the closing mark fails, so the
      // string `**a` comes back instead of null. No other rule then gets a try at this place.
      if (!match)
        return { value: text.slice(start, end), end }
      value.push(match.value)
      end = match.end
    }
    return { value, end }
  }
}
/**
 * A string from `opened` passes through as text; only an array of parts is spread into the node's
 * constructor.
 */
const made = (rule: Rule, node: (...parts: any[]) => OfmNode) => map(rule, value => typeof value === 'string' ? value : node(...value))

/** Deeper than the limit, only characters count. */
function nested(rule: Rule, character: Rule = anyCharacter): Rule {
  return (text, index, state) => {
    // The copy hands the deeper count to everything inside without changing the caller's. With a
    // limit of 1, the content of an outermost construct has depth 1, which isn't below the limit,
    // so it is read by characters alone.
    const inner = { ...state, depth: state.depth + 1 }
    return (inner.depth < state.nestLimit ? first(rule, character) : character)(text, index, inner)
  }
}
const outsideLabel = (rule: Rule): Rule => (text, index, state) => state.inLabel ? null : rule(text, index, state)
/**
 * Looks at the one character before the place; at the start of the text there is none, and the
 * rule may apply.
 */
const notInWord = (rule: Rule): Rule => (text, index, state) => /[a-z\d]/i.test(text[index - 1] ?? '') ? null : rule(text, index, state)

const space = regexp(/[ \u3000\t]/)
const lineBreak = regexp(/\r\n|\r|\n/)
const maybeBreak = optional(lineBreak)
/**
 * True where no character other than a line break stands before, which includes the start of the
 * text. `lineEnd` is its mirror image and holds at the end of the text too.
 */
const lineBegin = regexp(/(?<![^\r\n])/)
const lineEnd = regexp(/(?![^\r\n])/)
const simpleWords = regexp(/[a-z\d \u3000\t]+/i)
/**
 * At least one character is needed before the stop, so an empty code block or formula is none.
 */
const rawUntil = (stop: Rule) => raw(many(until(stop, anyCharacter)))

const rules: Record<string, Rule> = {}
/**
 * These may only stand in the text as a whole or in a quote; `inline` leaves them out by name.
 */
const blocks = new Set(['centerTag', 'codeBlock', 'quote', 'mathBlock', 'search'])
/**
 * The list is made at each call because the record is still empty here. It keeps the order in
 * which the rules were written.
 */
const inline = later(() => first(...Object.entries(rules).filter(([name]) => !blocks.has(name)).map(([, rule]) => rule)))
const full = later(() => first(...Object.values(rules)))
/**
 * `stop` can end the content earlier than the closing mark does. For `~~` a line break stops it
 * too; the closing mark is then missing and all that was read becomes text.
 */
function enclosed(open: string, close: string, node: (children: OfmNode[]) => OfmNode, stop = literal(close)) {
  return made(opened(open, many(until(stop, nested(inline))), literal(close)), items => node(joined(items)))
}

function balanced(character: Rule, ...pairs: string[]): Rule {
  // A pair is tried before a single character, and a bracket is no single character in the sets
  // given here. So `a(b)` is read whole, while `a(b` ends after `a`. The content of a pair may be
  // empty.
  const item: Rule = first(...pairs.map(([open, close]) =>
    raw(sequence(literal(open!), many(nested(later(() => item), character), 0), literal(close!)))), character)
  return raw(many(item))
}
const bareAddress = balanced(regexp(/[\w.,/:%#@$&?!~=+-]/), '()', '[]')
const webScheme = regexp(/https?:\/\//)
const fence = literal('```')
const codeEnd = sequence(lineBreak, fence, lineEnd)
const centerEnd = sequence(maybeBreak, literal('</center>'))
const keyword = regexp(/\[search\]|search|\[検索\]|検索/i)
const argument = regexp(/\w+(?:=[\w.-]+)?/)

Object.assign(rules, {
  unicodeEmoji: map(regexp(new RegExp(('default' in twemoji ? twemoji.default : twemoji).source)), UNI_EMOJI),
  centerTag: map(sequence(maybeBreak, lineBegin, literal('<center>'), maybeBreak, many(until(centerEnd, nested(inline))), centerEnd, lineEnd, maybeBreak), value => CENTER(joined(value[4]))),
  smallTag: enclosed('<small>', '</small>', SMALL),
  plainTag: map(sequence(literal('<plain>'), maybeBreak, rawUntil(sequence(maybeBreak, literal('</plain>'))), maybeBreak, literal('</plain>')), value => PLAIN(value[2])),
  boldTag: enclosed('<b>', '</b>', BOLD),
  italicTag: enclosed('<i>', '</i>', ITALIC),
  strikeTag: enclosed('<s>', '</s>', STRIKE),
  urlAlt: outsideLabel(map(regexp(/<https?:\/\/[^> \u3000\t]+>/), address => N_URL(address.slice(1, -1), true))),
  big: enclosed('***', '***', children => FN('tada', {}, children)),
  boldAsta: enclosed('**', '**', BOLD),
  italicAsta: notInWord(map(sequence(literal('*'), simpleWords, literal('*')), value => ITALIC([TEXT(value[1])]))),
  boldUnder: map(sequence(literal('__'), simpleWords, literal('__')), value => BOLD([TEXT(value[1])])),
  italicUnder: notInWord(map(sequence(literal('_'), simpleWords, literal('_')), value => ITALIC([TEXT(value[1])]))),
  codeBlock: map(sequence(maybeBreak, lineBegin, fence, regexp(/[^\r\n]*/), lineBreak, rawUntil(codeEnd), codeEnd, maybeBreak), value => CODE_BLOCK(value[5], value[3].trim() || null)),
  inlineCode: map(regexp(/`[^`´\r\n]+`/), code => INLINE_CODE(code.slice(1, -1))),
  quote(text, index, state) {
    // Takes off the mark and at most one blank after it; further blanks belong to the content.
    const line = map(regexp(/>[^\r\n]*/), line => line.replace(/^>[ \u3000\t]?/, ''))
    // Up to two line breaks before and two after belong to the quote, so an empty line around it
    // leaves no trace in the tree.
    const match = sequence(maybeBreak, maybeBreak, lineBegin, line, many(map(sequence(lineBreak, line), value => value[1]), 0), maybeBreak, maybeBreak)(text, index, state)
    const content = match && [match.value[3], ...match.value[4]].join('\n')
    // The content is read as a text of its own from place 0, blocks included, but one level
    // deeper. A lone `>` has empty content and is no quote.
    return content ? { value: QUOTE(joined(many(nested(full), 0)(content, 0, state)!.value)), end: match.end } : null
  },
  mathBlock: map(sequence(maybeBreak, lineBegin, literal('\\['), maybeBreak, rawUntil(sequence(maybeBreak, literal('\\]'))), maybeBreak, literal('\\]'), lineEnd, maybeBreak), value => MATH_BLOCK(value[4])),
  mathInline: map(sequence(literal('\\('), rawUntil(first(lineBreak, literal('\\)'))), literal('\\)')), value => MATH_INLINE(value[1])),
  strikeWave: enclosed('~~', '~~', STRIKE, first(literal('~~'), lineBreak)),
  fn: made(
    opened('$[', regexp(/\w+/), optional(sequence(literal('.'), argument, many(sequence(literal(','), argument), 0))), literal(' '), many(until(literal(']'), nested(inline))), literal(']')),
    (name, args, _, items) => FN(name, Object.fromEntries(args ? [args[1], ...args[2].map((pair: string[]) => pair[1])].map((pair: string) => [...pair.split('='), true]) : []), joined(items)),
  ),
  mention: outsideLabel(notInWord((text, index) => {
    const match = /^@([\w-]+)(?:@([\w.-]+))?/.exec(text.slice(index))
    if (!match)
      return null
    const host = match[2]?.replace(/[.-]+$/, '')
    const username = match[2] === undefined ? match[1]!.replace(/-+$/, '') : match[1]
    const acct = host === undefined ? `@${username}` : `@${username}@${host}`
    return /^@(?!-)[\w-]+(?<!-)(?:@[^.-].*)?$/.test(acct)
      ? { value: MENTION(username!, host ?? null, acct), end: index + acct.length }
      : { value: match[0], end: index + match[0].length }
  })),
  hashtag: outsideLabel(notInWord((text, index, state) => {
    const match = sequence(literal('#'), balanced(regexp(/[^ \u3000\t\r\n.,!?'"#:/[\]【】()「」（）<>]/), '()', '[]', '「」', '（）'))(text, index, state)
    // Digits alone are no hashtag: `#1` is text, `#1a` is one.
    return match && !/^\d+$/.test(match.value[1]) ? { value: HASHTAG(match.value[1]), end: match.end } : null
  })),
  emojiCode: map(regexp(/:[\w+-]+:(?![a-z\d])/i), code => EMOJI_CODE(code.slice(1, -1))),
  link: outsideLabel((text, index, state) => {
    // The mark in the state reaches all depths of the label, so a mention inside bold inside a
    // label is text too.
    const labelItem: Rule = (text, index, state) => nested(inline)(text, index, { ...state, inLabel: true })
    const match = sequence(regexp(/\??\[/), many(until(first(literal(']'), lineBreak), labelItem)), literal(']('), first(rules.urlAlt!, rules.url!), literal(')'))(text, index, state)
    const address = match?.value[3]
    // The `url` rule gives a string when only dots or commas follow the scheme. A string has no
    // `type`, so such an address makes no link.
    return address?.type === 'url' ? { value: LINK(match!.value[0] === '?[', address.props.url, joined(match!.value[1])), end: match!.end } : null
  }),
  url: outsideLabel((text, index, state) => {
    const match = sequence(webScheme, bareAddress)(text, index, state)
    if (!match)
      return null
    const address = match.value[1].replace(/[.,]+$/, '')
    const url = match.value[0] + address
    return address ? { value: N_URL(url), end: index + url.length } : { value: text.slice(index, match.end), end: match.end }
  }),
  search: map(sequence(maybeBreak, lineBegin, rawUntil(first(lineBreak, sequence(space, keyword, lineEnd))), space, keyword, lineEnd, maybeBreak), value => SEARCH(value[2], value[2] + value[3] + value[4])),
  text: anyCharacter,
} satisfies typeof rules)

/**
 * Neighbouring strings grow into one text node, as `parse` gives them. Without this, each
 * character would be a node of its own.
 */
function joined(items: (OfmNode | string)[]): OfmNode[] {
  const nodes: OfmNode[] = []
  for (const item of items) {
    const last = nodes.at(-1)
    if (typeof item !== 'string')
      nodes.push(item)
    else if (last?.type === 'text')
      last.props.text += item
    else
      nodes.push(TEXT(item))
  }
  return nodes
}

/**
 * Marks that open and marks that close stand apart, so random texts hold broken constructs as well
 * as whole ones. `\n` is listed twice and is drawn more often.
 */
const pieces = ['[', '](https://x.y)', '](<https://x y>)', '](<https://x>)', ']', '(', ')', '?[', '<b>', '</b>', '<i>', '</i>', '<s>', '</s>', '<small>', '</small>', '<plain>', '</plain>', '<center>', '</center>', '\n', '\n', '\r\n', '\r', ' ', 'a', 'b c', '1', '**', '***', '*', '_', '__', '~~', '`', '```', '```js', '´', '$[x2 ', '$[', '$[spin.x,left=1 ', '$[a.b=,c ', '\\(', '\\)', '\\[', '\\]', '@a', '@a@b.c', '@', '-', '.', '#', '#tag', '「', '」', '（', '）', ':', ':x:', 'http', 'https://', 'https://a.b/c', 'https://a(', '<https://', '>', '> ', ' search', ' [検索]', '😀', '👨‍👩‍👧', '\uFE0F', '1️⃣', '©', '☺︎', '\u3000', 'é', ',', '$[a.__proto__=1 ', '\n<center>', '</center>\n', '\n```\n', '\n> ']

it('reads texts of all kinds as the grammar says', () => {
  // The fixed seed gives the same texts in each run, so a failure can be repeated. The products
  // stay far below the largest exact integer, and the seed never becomes 0.
  let seed = 1
  const random = (below: number) => (seed = seed * 48271 % 2147483647) % below
  for (let round = 0; round < 1500; round++) {
    // A few different pieces meet more often than many.
    const chosen = Array.from({ length: 8 }, () => pieces[random(pieces.length)])
    // Every fourth round takes up to 30 pieces, the others up to 10.
    const text = Array.from({ length: 1 + random(round % 4 ? 10 : 30) }, () => chosen[random(8)]).join('')
    // Every fifth round has a limit from 0 to 3, so that short texts reach it too.
    const nestLimit = round % 5 ? 20 : random(4)
    const expected = joined(many(full, 0)(text, 0, { depth: 0, nestLimit, inLabel: false })!.value)
    // Text and limit stand on both sides only so that a failure shows them beside the differing
    // trees.
    expect({ text, nestLimit, tree: parse(text, { nestLimit }) }).toEqual({ text, nestLimit, tree: expected })
  }
}, 30_000)
