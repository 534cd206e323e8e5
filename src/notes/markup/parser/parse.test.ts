/*
 * Pins down what `parse` makes of chosen texts, each written beside its tree in a short one-line
 * form. The cases cover whole constructs, those left open, the line breaks that blocks take, and
 * the limit on nesting.
 */
import type { OfmNode } from './nodes'
import { expect, it } from 'vitest'
import { parse } from './parse'

/** A tree in one line: `bold(text)`, with a leaf's values in braces. */
function sketch(nodes: OfmNode[]): string {
  return nodes.map((node) => {
    // Text shows as a bare quoted string, so a text node that was split in two would show as two
    // strings.
    if (node.type === 'text')
      return JSON.stringify(node.props.text)
    // Values come in the order in which the constructors set them. `plain` has no `props` and
    // shows no braces.
    const values = 'props' in node ? `{${Object.values(node.props).map(value => JSON.stringify(value)).join()}}` : ''
    return node.type + values + ('children' in node ? `(${sketch(node.children)})` : '')
  }).join(' ')
}

it.each([
  ['', ''],
  ['plain words', '"plain words"'],
  ['a **b <i>c</i>** d', '"a " bold("b " italic("c")) " d"'],
  ['***a***', 'fn{"tada",{}}("a")'],
  ['a__b__c and a_b_c', '"a" bold("b") "c and a_b_c"'],
  ['2*3*4 *x y* *é*', '"2*3*4 " italic("x y") " *é*"'],
  ['<small>a</small><s>b</s>~~c~~', 'small("a") strike("b") strike("c")'],
  ['<plain>\n**a** @b\n</plain>', 'plain("**a** @b")'],
  ['`a*b*` \\(x^2\\)', 'inlineCode{"a*b*"} " " mathInline{"x^2"}'],
  // mentions, hashtags, emoji
  ['@amy @bob@far.example. a@b.c', 'mention{"amy",null,"@amy"} " " mention{"bob","far.example","@bob@far.example"} ". a@b.c"'],
  ['ね@amy- @-x @a-@b', '"ね" mention{"amy",null,"@amy"} "- @-x @a-@b"'],
  ['#tag, #1 #1a #a(b) #a(b a#b', 'hashtag{"tag"} ", #1 " hashtag{"1a"} " " hashtag{"a(b)"} " " hashtag{"a"} "(b a#b"'],
  [':a: x:b:: :c:d', 'emojiCode{"a"} " x" emojiCode{"b"} ": :c:d"'],
  ['😀:a:👨‍👩‍👧 1️⃣ ❤️ ❤︎ © ©️', 'unicodeEmoji{"😀"} emojiCode{"a"} unicodeEmoji{"👨‍👩‍👧"} " " unicodeEmoji{"1️⃣"} " " unicodeEmoji{"❤️"} " ❤︎ © " unicodeEmoji{"©️"}'],
  // addresses and links
  ['(https://a.example/b(c)?d=e.). HTTPS://x', '"(" url{"https://a.example/b(c)?d=e"} ".). HTTPS://x"'],
  ['<https://a.example/あ> <https://a b>', 'url{"https://a.example/あ",true} " <" url{"https://a"} " b>"'],
  ['[a @b **c**](https://d.example) ?[e](<https://f>)', 'link{false,"https://d.example"}("a @b " bold("c")) " " link{true,"https://f"}("e")'],
  ['[a](https://...) [](https://a) [a\nb](https://a)', '"[a](https://...) [](" url{"https://a"} ") [a\\nb](" url{"https://a"} ")"'],
  // functions
  ['$[spin.x,left,speed=5s 🍮]', 'fn{"spin",{"x":true,"left":true,"speed":"5s"}}(unicodeEmoji{"🍮"})'],
  ['$[x.a=1,a=2 b]', 'fn{"x",{"a":"2"}}("b")'],
  ['$[ **a** $[x2\n@b', '"$[ " bold("a") " $[x2\\n" mention{"b",null,"@b"}'],
  // what is opened and not closed
  ['**a @b :c: https://d', '"**a @b :c: https://d"'],
  ['$[x2 a @b', '"$[x2 a @b"'],
  ['~~a @b\n@c', '"~~a @b\\n" mention{"c",null,"@c"}'],
  ['[a @b `c <plain>@d', '"[a " mention{"b",null,"@b"} " `c <plain>" mention{"d",null,"@d"}'],
  // blocks and the line breaks that they take
  ['a\n\n> b\n>> c\n\nd', '"a" quote("b" quote("c")) "d"'],
  ['> a\n\n> b', 'quote("a") quote("b")'],
  ['>', '">"'],
  ['a\n```js \nb\n\nc\n```\nd', '"a" blockCode{"b\\n\\nc","js"} "d"'],
  ['```\na\n``` b', '"```\\na\\n``` b"'],
  ['a ```\nb\n```', '"a ```\\nb\\n```"'],
  ['\\[\nx\n\\]\r\n<center>\n**a**\n</center>', 'mathBlock{"x"} center(bold("a"))'],
  ['<center>a</center> b', '"<center>a</center> b"'],
  ['a b search\nc [検索]', 'search{"a b","a b search"} search{"c","c [検索]"}'],
  ['search\n search', '"search\\n search"'],
])('reads %j', (text, tree) => {
  // The default limit of twenty applies here.
  expect(sketch(parse(text))).toBe(tree)
})

it('nests twenty constructs and takes what is deeper for text', () => {
  // `nested(2)` is `$[x2 $[x2 a]]`.
  const nested = (depth: number) => `${'$[x2 '.repeat(depth)}a${']'.repeat(depth)}`
  expect(sketch(parse(nested(20)))).toBe(`${'fn{"x2",{}}('.repeat(20)}"a"${')'.repeat(20)}`)
  // The content of the twentieth function is only characters, so the twenty-first opening is text
  // and the first `]` closes the twentieth. The other functions take nineteen more, and the last
  // `]` is left over after the tree.
  expect(sketch(parse(nested(21)))).toBe(`${'fn{"x2",{}}('.repeat(20)}"$[x2 a"${')'.repeat(20)} "]"`)
  // Even a limit of 0 leaves the outermost construct, since only its content is measured against
  // the limit.
  expect(sketch(parse('**a *b* @c**', { nestLimit: 0 }))).toBe('bold("a *b* @c")')
})
