/*
 * Reads a text in one pass over its blocks, lines and inline constructs, and gives the tree of
 * nodes. `blocks` moves through the text; for each construct `itemsEnd` first measures where the
 * content ends, without building anything, and `items` then reads the same stretch again to build
 * its nodes. Both go through `construct`, so they agree as long as depth and `inLabel` are the
 * same in both calls. Places of closing marks, link targets and, after a late failure, ends of
 * items are kept per parser, and a quote gets a parser of its own.
 */
import type { FunctionArguments, OfmNode } from './nodes'
import type { PlaceTable } from './places'
import { emojiCodeAt, mayBeginEmoji, NodeList, unicodeEmojiAt } from '@/ui/emoji/emojiText'
import { BOLD, CENTER, CODE_BLOCK, EMOJI_CODE, FN, HASHTAG, INLINE_CODE, ITALIC, LINK, MATH_BLOCK, MATH_INLINE, MENTION, N_URL, PLAIN, QUOTE, SEARCH, SMALL, STRIKE, TEXT, UNI_EMOJI } from './nodes'
import { PlaceMemory, Places } from './places'

/**
 * Turns a text into its tree. Whatever no construct claims is text, so every text has a tree.
 *
 * People write `[`, `**` or `<b>` without closing them, and some do so a thousand times in one note to
 * freeze whoever reads it. So the end of a construct is looked for first and its nodes are built only once
 * it is known to stay; and from the first construct on that turned out late to be none, what was read is remembered.
 */
export function parse(text: string, { nestLimit }: { nestLimit?: number | null } = {}): OfmNode[] {
  // Null and undefined both give twenty; a limit of 0 is kept.
  return new TextParser(text, nestLimit ?? 20).blocks(0)
}

/** The mark that closes a construct, and whether a line break ends its content too. */
interface Ending { mark: string, inLine?: boolean, onOwnLine?: boolean }
/**
 * `open` is what must stand at the start, `ending` how the content closes, and `node` is called
 * only once both are found.
 */
interface Enclosure { open: string, ending: Ending, node: (children: OfmNode[]) => OfmNode }

const big = (children: OfmNode[]) => FN('tada', {}, children)
/**
 * The first entry that fits is taken, so `***` has to stand before `**`, which would otherwise
 * claim it.
 */
const enclosures: Record<'<' | '*' | '~', Enclosure[]> = {
  '<': [
    { open: '<small>', ending: { mark: '</small>' }, node: SMALL },
    { open: '<b>', ending: { mark: '</b>' }, node: BOLD },
    { open: '<i>', ending: { mark: '</i>' }, node: ITALIC },
    { open: '<s>', ending: { mark: '</s>' }, node: STRIKE },
  ],
  '*': [
    { open: '***', ending: { mark: '***' }, node: big },
    { open: '**', ending: { mark: '**' }, node: BOLD },
  ],
  '~': [
    { open: '~~', ending: { mark: '~~', inLine: true }, node: STRIKE },
  ],
}
/**
 * The line break before the closing tag belongs to the ending and not to the content.
 */
const centerEnding: Ending = { mark: '</center>', onOwnLine: true }
const functionEnding: Ending = { mark: ']' }
/**
 * A line break ends a label as well. No `](` stands there, so the link then fails.
 */
const labelEnding: Ending = { mark: ']', inLine: true }

const webScheme = /https?:\/\//y
/**
 * The first group is the mark, which has to come back at the end; the second is the content, which
 * `matched` takes as the last group.
 */
const italicWords = /([*_])([a-z\d \u3000\t]+)\1/iy
const boldWords = /__([a-z\d \u3000\t]+)__/iy
const inlineCode = /`([^`´\r\n]+)`/y
const functionName = /\$\[(\w+)/y
/**
 * Takes only complete arguments. After `$[x.a,` the comma is left over where a blank should be,
 * and the head becomes text.
 */
const functionArguments = /\.(\w+(?:=[\w.-]+)?(?:,\w+(?:=[\w.-]+)?)*)/y
const mention = /@([\w-]+)(?:@([\w.-]+))?/y
const quoteLine = />[ \u3000\t]?([^\r\n]*)/y
const restOfLine = /[^\r\n]*/y

const plainClose = /<\/plain>/g
const addressClose = /[> \u3000\t]/g
/**
 * Also finds line breaks, so that a formula in a line fails at one instead of reaching into the
 * next line.
 */
const formulaClose = /\\\)|[\r\n]/g
const formulaBlockClose = /\\\]/g
/**
 * The match begins at the line break before the fence, so its place is where the code ends.
 */
const codeClose = /(?:\r\n|\r|\n)```(?![^\r\n])/g
/**
 * The blank before the keyword is part of the match, so its place is where the query ends.
 */
const searchKeyword = /[ \u3000\t](?:\[search\]|search|\[検索\]|検索)(?![^\r\n])/gi

/** Brackets belong to a hashtag or an address only in pairs. */
interface Balanced { characters: RegExp, brackets: Record<string, string | undefined> }
const tag: Balanced = {
  characters: /[^ \u3000\t\r\n.,!?'"#:/[\]【】()「」（）<>]+/y,
  brackets: { '(': ')', '[': ']', '「': '」', '（': '）' },
}
const address: Balanced = {
  characters: /[\w.,/:%#@$&?!~=+-]+/y,
  brackets: { '(': ')', '[': ']' },
}

/**
 * A table for ASCII, so that plain letters cost one lookup. A construct whose first character is
 * missing here is never tried, as `plainEnd` runs past it. `]` begins nothing, but has to be
 * listed for `itemsEnd` to stop at it; line breaks are there for blocks and for endings within a
 * line.
 */
const marks = new Uint8Array(0x80).map((_, code) => Number(mayBeginEmoji(code) || '\r\n<*_`\\~$@#:[]?h'.includes(String.fromCharCode(code))))

/** Every other character is text wherever it stands, and is passed over in one go. */
const mayBeginConstruct = (code: number) => code < 0x80 ? marks[code] === 1 : mayBeginEmoji(code)

/**
 * The methods that read a construct return where it ends, or 0 when none begins there.
 * They build its node only when they are given a list to add it to.
 */
class TextParser {
  /**
   * One entry for each expression given to `next`; the places hold for this text only.
   */
  private readonly places = new Map<RegExp, Places>()
  /**
   * By depth, then by the end of the label. Depth counts because the limit decides how far
   * brackets in an address may nest. Null means that no target stands there, a missing entry that
   * nobody has looked.
   */
  private readonly linkTargets: Map<number, LinkTarget | null>[] = []
  /**
   * Missing until a construct fails late, so ordinary texts never pay for its tables.
   */
  private memory?: PlaceMemory

  constructor(private readonly text: string, private readonly nestLimit: number) {}

  /** The text as a whole: blocks, and what may also stand inside a line. */
  blocks(depth: number): OfmNode[] {
    const { text } = this
    const nodes = new NodeList<OfmNode>(text)
    let index = 0
    // The line that was already tried from the line break before it. Without this, each failed
    // block would be looked for twice.
    let lineTried = -1
    while (index < text.length) {
      // A block takes the line break before it, so it is looked for there already.
      const line = this.afterLineBreak(index)
      const opensLine = line !== lineTried && (line > index || this.isLineBegin(index))
      // The order matters. At the start of a text `**a** search` begins with bold, because
      // constructs go before the search. After a line break the same line is a search: no
      // construct begins at the break itself, and the search is tried from there.
      const end = (opensLine && this.block(index, line, depth, nodes))
        || this.construct(index, depth, false, nodes)
        || (opensLine && this.search(index, line, nodes))
      // Once nothing claims a line break, only the break is passed over, so the line's first
      // character still gets its turn as an inline construct.
      if (end)
        index = end
      else if (line > index)
        index = lineTried = line
      else
        index = this.plainEnd(index + 1)
    }
    return nodes.endAt(text.length)
  }

  private block(start: number, line: number, depth: number, nodes: NodeList<OfmNode>): number {
    // A quote has no case of its own because it may take a second line break: in `a\n\n> b` the
    // character at `line` is still a break.
    switch (this.text[line]) {
      case '<': return this.center(start, line, depth, nodes)
      case '`': return this.codeBlock(start, line, nodes)
      case '\\': return this.formulaBlock(start, line, nodes)
      default: return this.quote(start, this.afterLineBreak(line), depth, nodes)
    }
  }

  private center(start: number, line: number, depth: number, nodes: NodeList<OfmNode>): number {
    if (!this.text.startsWith('<center>', line))
      return 0
    const from = this.afterLineBreak(line + '<center>'.length)
    // `to` lies before the line break that precedes the closing tag, if there is one, and at the
    // end of the text if no tag comes.
    const to = this.itemsEnd(from, depth + 1, false, centerEnding)
    const close = this.afterLineBreak(to)
    const end = close + centerEnding.mark.length
    // Empty content or text after the closing tag makes this no block. The stretch has been
    // measured in vain and will be read again as ordinary text, hence `failLate`.
    if (to === from || !this.text.startsWith(centerEnding.mark, close) || !this.isLineEnd(end))
      return this.failLate()
    const blockEnd = this.afterLineBreak(end)
    nodes.add(start, blockEnd, CENTER(this.items(from, to, depth + 1, false)))
    return blockEnd
  }

  private codeBlock(start: number, line: number, nodes: NodeList<OfmNode>): number {
    if (!this.text.startsWith('```', line))
      return 0
    // The expression also matches nothing at all, so there is always a result.
    const language = this.match(restOfLine, line + 3)![0]
    const languageEnd = line + 3 + language.length
    const from = this.afterLineBreak(languageEnd)
    const to = this.next(codeClose, from)
    // In turn: no line break after the opening line, no code, no closing fence.
    if (from === languageEnd || to === from || to === Infinity)
      return 0
    // Passes the break before the fence, its three characters and one break after it.
    const end = this.afterLineBreak(this.afterLineBreak(to) + 3)
    nodes.add(start, end, CODE_BLOCK(this.text.slice(from, to), language.trim() || null))
    return end
  }

  private formulaBlock(start: number, line: number, nodes: NodeList<OfmNode>): number {
    if (!this.text.startsWith('\\[', line))
      return 0
    const from = this.afterLineBreak(line + 2)
    const close = this.next(formulaBlockClose, from)
    const to = this.beforeLineBreak(close, from)
    // Only the first `\]` counts: if anything follows it on its line, there is no block, even if a
    // later one would fit.
    if (close === Infinity || to === from || !this.isLineEnd(close + 2))
      return 0
    const end = this.afterLineBreak(close + 2)
    nodes.add(start, end, MATH_BLOCK(this.text.slice(from, to)))
    return end
  }

  private quote(start: number, line: number, depth: number, nodes: NodeList<OfmNode>): number {
    const lines: string[] = []
    let end = line
    let match = this.match(quoteLine, line)
    while (match) {
      lines.push(match[1]!)
      end = match.index + match[0].length
      // A line's match ends at a break or at the end of the text, so this goes on only with a `>`
      // directly on the next line.
      match = this.match(quoteLine, this.afterLineBreak(end))
    }
    // `> a\n> b` becomes `a\nb`, whatever kind of line break was used. A lone `>` leaves nothing
    // and is text.
    const content = lines.join('\n')
    if (!content)
      return 0
    end = this.afterLineBreak(this.afterLineBreak(end))
    // The content has other places than this text, so it needs a parser with its own stores. The
    // depth is handed on, so quotes within quotes count towards the same limit.
    nodes.add(start, end, QUOTE(depth + 1 < this.nestLimit
      ? new TextParser(content, this.nestLimit).blocks(depth + 1)
      : [TEXT(content)]))
    return end
  }

  private search(start: number, line: number, nodes: NodeList<OfmNode>): number {
    // Starting one character in demands a query: a line that is only ` search` is text.
    const keyword = this.next(searchKeyword, line + 1)
    if (keyword === Infinity)
      return 0
    const lineEnd = line + this.match(restOfLine, line)![0].length
    // The keyword found may belong to a later line. One on this line always reaches to its end, as
    // the expression demands it.
    if (lineEnd <= keyword)
      return 0
    const end = this.afterLineBreak(lineEnd)
    nodes.add(start, end, SEARCH(this.text.slice(line, keyword), this.text.slice(line, lineEnd)))
    return end
  }

  /** What may stand anywhere in a line. A link's label holds no mentions, hashtags, addresses or links. */
  private construct(start: number, depth: number, inLabel: boolean, nodes?: NodeList<OfmNode>): number {
    const { text } = this
    if (!mayBeginConstruct(text.charCodeAt(start)))
      return 0
    // Emoji come before the marks, so one whose first character is also a mark isn't taken for
    // that mark.
    const emoji = unicodeEmojiAt(text, start)
    if (emoji !== undefined) {
      nodes?.add(start, start + emoji.length, UNI_EMOJI(emoji))
      return start + emoji.length
    }
    const character = text[start]
    switch (character) {
      case '<': return this.enclosed(enclosures['<'], start, depth, inLabel, nodes)
        || this.plain(start, nodes)
        || (inLabel ? 0 : this.bracketedAddress(start, nodes))
      case '*': return this.enclosed(enclosures['*'], start, depth, inLabel, nodes)
        || this.italicWords(start, nodes)
      case '_': return this.matched(boldWords, start, text => BOLD([TEXT(text)]), nodes)
        || this.italicWords(start, nodes)
      case '~': return this.enclosed(enclosures['~'], start, depth, inLabel, nodes)
      case '`': return this.matched(inlineCode, start, INLINE_CODE, nodes)
      case '\\': return this.formula(start, nodes)
      case '$': return this.function(start, depth, inLabel, nodes)
      case ':': return this.emojiCode(start, nodes)
    }
    // What follows is closed to labels. The flag is handed down, so it holds inside bold or a
    // function in the label too.
    if (inLabel)
      return 0
    switch (character) {
      case '@': return this.mention(start, nodes)
      case '#': return this.hashtag(start, depth, nodes)
      case '[':
      case '?': return this.link(start, depth, nodes)
      case 'h': return this.address(start, depth, nodes)
    }
    return 0
  }

  /**
   * A construct with marks on both sides. Once opened it is never given up: without its closing mark,
   * or with nothing inside, all that was read is text.
   */
  private enclosed(kinds: Enclosure[], start: number, depth: number, inLabel: boolean, nodes?: NodeList<OfmNode>): number {
    const kind = kinds.find(({ open }) => this.text.startsWith(open, start))
    return kind ? this.content(start, start + kind.open.length, kind.ending, depth, inLabel, kind.node, nodes) : 0
  }

  private content(start: number, from: number, ending: Ending, depth: number, inLabel: boolean, node: (children: OfmNode[]) => OfmNode, nodes?: NodeList<OfmNode>): number {
    const to = this.itemsEnd(from, depth + 1, inLabel, ending)
    if (to === from || !this.text.startsWith(ending.mark, to))
      return to
    const end = to + ending.mark.length
    nodes?.add(start, end, node(this.items(from, to, depth + 1, inLabel)))
    return end
  }

  private function(start: number, depth: number, inLabel: boolean, nodes?: NodeList<OfmNode>): number {
    if (this.text[start + 1] !== '[')
      return 0
    // `$[` without a name is text as a pair; returning 0 would let `[` be tried as a link.
    const name = this.match(functionName, start)
    if (!name)
      return start + 2
    const nameEnd = start + name[0].length
    const args = this.match(functionArguments, nameEnd)
    const headEnd = nameEnd + (args?.[0].length ?? 0)
    // The head alone is text, and reading goes on after it: `$[x2\n@b` still has its mention.
    if (this.text[headEnd] !== ' ')
      return headEnd
    const node = (children: OfmNode[]) => FN(name[1]!, readArguments(args?.[1]), children)
    return this.content(start, headEnd + 1, functionEnding, depth, inLabel, node, nodes)
  }

  private plain(start: number, nodes?: NodeList<OfmNode>): number {
    if (!this.text.startsWith('<plain>', start))
      return 0
    const from = this.afterLineBreak(start + '<plain>'.length)
    const close = this.next(plainClose, from)
    // One line break after the opening and one before the closing tag are not content. If nothing
    // else is there, it is no construct.
    const to = this.beforeLineBreak(close, from)
    if (close === Infinity || to === from)
      return 0
    const end = close + '</plain>'.length
    nodes?.add(start, end, PLAIN(this.text.slice(from, to)))
    return end
  }

  /** What an expression finds whole; the node is made of its last group. */
  private matched(expression: RegExp, start: number, node: (content: string) => OfmNode, nodes?: NodeList<OfmNode>): number {
    const match = this.match(expression, start)
    if (!match)
      return 0
    const end = start + match[0].length
    nodes?.add(start, end, node(match.at(-1)!))
    return end
  }

  private italicWords(start: number, nodes?: NodeList<OfmNode>): number {
    // A mark after a letter or digit opens nothing, so `a_b_c` stays as it is. Bold with `__` has
    // no such check.
    return this.followsWord(start) ? 0 : this.matched(italicWords, start, text => ITALIC([TEXT(text)]), nodes)
  }

  private formula(start: number, nodes?: NodeList<OfmNode>): number {
    if (this.text[start + 1] !== '(')
      return 0
    const to = this.next(formulaClose, start + 2)
    // A line break came first, or nothing was found; then `to` is Infinity and the character
    // undefined.
    if (to === start + 2 || this.text[to] !== '\\')
      return 0
    nodes?.add(start, to + 2, MATH_INLINE(this.text.slice(start + 2, to)))
    return to + 2
  }

  private emojiCode(start: number, nodes?: NodeList<OfmNode>): number {
    const name = emojiCodeAt(this.text, start)
    if (name === undefined)
      return 0
    // The name comes without its two colons.
    const end = start + name.length + 2
    nodes?.add(start, end, EMOJI_CODE(name))
    return end
  }

  private mention(start: number, nodes?: NodeList<OfmNode>): number {
    const match = this.followsWord(start) ? null : this.match(mention, start)
    if (!match)
      return 0
    const host = match[2] === undefined ? null : trimEnd(match[2], '.-')
    const username = host === null ? trimEnd(match[1]!, '-') : match[1]
    const isValid = username && !username.startsWith('-') && !username.endsWith('-') && host !== '' && !/^[.-]/.test(host ?? '')
    if (!isValid)
      return start + match[0].length
    const acct = host === null ? `@${username}` : `@${username}@${host}`
    nodes?.add(start, start + acct.length, MENTION(username, host, acct))
    return start + acct.length
  }

  private hashtag(start: number, depth: number, nodes?: NodeList<OfmNode>): number {
    if (this.followsWord(start))
      return 0
    const end = this.balancedEnd(start + 1, depth, tag)
    const hashtag = this.text.slice(start + 1, end)
    // Covers a `#` with nothing after it as well as one with digits only.
    if (/^\d*$/.test(hashtag))
      return 0
    nodes?.add(start, end, HASHTAG(hashtag))
    return end
  }

  private address(start: number, depth: number, nodes?: NodeList<OfmNode>): number {
    const scheme = this.match(webScheme, start)
    if (!scheme)
      return 0
    const from = start + scheme[0].length
    const to = this.balancedEnd(from, depth, address)
    const end = from + trimEnd(this.text.slice(from, to), '.,').length
    if (end === from)
      return to === from ? 0 : to
    nodes?.add(start, end, N_URL(this.text.slice(start, end)))
    return end
  }

  private bracketedAddress(start: number, nodes?: NodeList<OfmNode>): number {
    const scheme = this.match(webScheme, start + 1)
    if (!scheme)
      return 0
    const from = start + 1 + scheme[0].length
    const to = this.next(addressClose, from)
    if (to === from || this.text[to] !== '>')
      return 0
    nodes?.add(start, to + 1, N_URL(this.text.slice(start + 1, to), true))
    return to + 1
  }

  private link(start: number, depth: number, nodes?: NodeList<OfmNode>): number {
    const silent = this.text[start] === '?'
    const from = start + (silent ? 2 : 1)
    if (this.text[from - 1] !== '[')
      return 0
    // Measured as a label, without mentions and addresses. If the link fails, the same characters
    // are read again without that restriction, so both readings need separate memories.
    const to = this.itemsEnd(from, depth + 1, true, labelEnding)
    const target = to > from && this.linkTarget(to, depth)
    if (!target)
      return this.failLate()
    nodes?.add(start, target.end, LINK(silent, target.url, this.items(from, to, depth + 1, true)))
    return target.end
  }

  /** The address between the parentheses after a label. */
  private linkTarget(labelEnd: number, depth: number): LinkTarget | null {
    if (!this.text.startsWith('](', labelEnd))
      return null
    const known = this.linkTargets[depth] ??= new Map()
    let target = known.get(labelEnd)
    if (target === undefined) {
      const from = labelEnd + 2
      // A list of its own catches the node, from which the url is taken. When the address turned
      // out to be only dots, its first node is text and there is no target.
      const nodes = new NodeList<OfmNode>(this.text, from)
      const to = this.bracketedAddress(from, nodes) || this.address(from, depth, nodes)
      const node = to ? nodes.endAt(to)[0] : undefined
      target = node?.type === 'url' && this.text[to] === ')' ? { url: node.props.url, end: to + 1 } : null
      known.set(labelEnd, target)
    }
    return target
  }

  /** Where the items that begin here end: at their closing mark, or at the end of the text. */
  private itemsEnd(from: number, depth: number, inLabel: boolean, ending: Ending): number {
    let index = from
    while (true) {
      // An entry of 0 means unknown. No real end is 0, because content begins after an opening
      // mark.
      const known = this.memory?.recall(ending, depth, inLabel)[index]
      if (known) {
        index = known
        break
      }
      index = this.plainEnd(index)
      // The ending is looked for before any item, so a closing mark is never taken for the opening
      // of a new construct.
      if (index === this.text.length || this.isAt(ending, index))
        break
      index = this.itemEnd(index, depth, inLabel)
    }
    // Asked again after the loop, because an item read in it may have failed late and created the
    // memory.
    if (this.memory)
      this.rememberEnd(from, index, this.memory.recall(ending, depth, inLabel), depth, inLabel)
    return index
  }

  /** From each item on the way the end is the same. */
  private rememberEnd(from: number, end: number, ends: PlaceTable, depth: number, inLabel: boolean): void {
    let index = from
    // Stops at the first place already known, since the places after it were filled in then. The
    // steps have to be those of `itemsEnd`, or ends would be stored where no item begins.
    while (index < end && !ends[index]) {
      ends[index] = end
      index = this.plainEnd(index)
      if (index < end)
        index = this.itemEnd(index, depth, inLabel)
    }
  }

  private itemEnd(index: number, depth: number, inLabel: boolean): number {
    // At the limit each character is an item, so only the ending still counts.
    if (depth >= this.nestLimit)
      return index + 1
    const known = this.memory?.recall('item', depth, inLabel)
    // Called without a list, `construct` only measures. Where nothing begins, the item is one
    // character.
    const end = known?.[index] || this.construct(index, depth, inLabel) || index + 1
    if (known)
      known[index] = end
    return end
  }

  /** The nodes of a stretch whose end is known. At the nest limit all of it is text. */
  private items(from: number, to: number, depth: number, inLabel: boolean): OfmNode[] {
    const nodes = new NodeList<OfmNode>(this.text, from)
    let index = depth < this.nestLimit ? this.plainEnd(from) : to
    while (index < to)
      index = this.plainEnd(this.construct(index, depth, inLabel, nodes) || index + 1)
    return nodes.endAt(to)
  }

  /**
   * Follows runs of allowed characters and whole pairs. For `a(b` the inner call ends after `b`
   * without finding `)`, so the result is the place before the bracket; `a(b)` is taken whole.
   * `mayNest` is true for the first call, so one level of brackets is allowed whatever the limit.
   */
  private balancedEnd(start: number, depth: number, { characters, brackets }: Balanced, mayNest = true): number {
    let index = start
    while (true) {
      index += this.match(characters, index)?.[0].length ?? 0
      const close = mayNest ? brackets[this.text[index]!] : undefined
      if (!close)
        return index
      const end = this.balancedEnd(index + 1, depth + 1, { characters, brackets }, depth + 1 < this.nestLimit)
      if (this.text[end] !== close)
        return index
      index = end + 1
    }
  }

  /**
   * Gives back the same place if a construct may begin there. After a failed try the callers
   * therefore step on by one, or they would stand still.
   */
  private plainEnd(index: number): number {
    const { text } = this
    while (index < text.length && !mayBeginConstruct(text.charCodeAt(index)))
      index++
    return index
  }

  private isAt({ mark, inLine, onOwnLine }: Ending, index: number): boolean {
    return this.text.startsWith(mark, onOwnLine ? this.afterLineBreak(index) : index)
      || (!!inLine && this.afterLineBreak(index) > index)
  }

  /**
   * `\r\n` counts as one break. Without a break, or beyond the end of the text, the place comes
   * back unchanged, and callers compare the two to learn whether there was one.
   */
  private afterLineBreak(index: number): number {
    const code = this.text.charCodeAt(index)
    if (code === 0x0A)
      return index + 1
    return code === 0x0D ? index + (this.text.charCodeAt(index + 1) === 0x0A ? 2 : 1) : index
  }

  private beforeLineBreak(index: number, from: number): number {
    const length = this.text.endsWith('\r\n', index) ? 2 : this.text.endsWith('\n', index) || this.text.endsWith('\r', index) ? 1 : 0
    // Never goes back past `from`, so a break that the opening mark has already taken isn't taken
    // twice.
    return index - length >= from ? index - length : index
  }

  private isLineBegin(index: number): boolean {
    return index === 0 || this.afterLineBreak(index - 1) > index - 1
  }

  private isLineEnd(index: number): boolean {
    return index === this.text.length || this.afterLineBreak(index) > index
  }

  private followsWord(index: number): boolean {
    return index > 0 && /[a-z\d]/i.test(this.text[index - 1]!)
  }

  private match(expression: RegExp, index: number): RegExpExecArray | null {
    // The expressions are shared by all parsers and keep their last place, so it is set before
    // each use.
    expression.lastIndex = index
    return expression.exec(this.text)
  }

  /** Where an expression matches next. */
  private next(expression: RegExp, from: number): number {
    let places = this.places.get(expression)
    if (!places)
      this.places.set(expression, places = new Places(this.text, expression))
    return places.next(from)
  }

  /**
   * Makes the memory at the first late failure and keeps it afterwards. The 0 is returned so that
   * a method can fail and remember in one step.
   */
  private failLate(): 0 {
    this.memory ??= new PlaceMemory(this.text.length)
    return 0
  }
}

/**
 * `end` lies after the closing parenthesis and is therefore the end of the whole link.
 */
interface LinkTarget { url: string, end: number }

/**
 * Each character of `characters` counts by itself, in any order. The result may be empty, which
 * the callers check.
 */
function trimEnd(text: string, characters: string): string {
  let end = text.length
  while (end > 0 && characters.includes(text[end - 1]!))
    end--
  return text.slice(0, end)
}

/**
 * `x,speed=5s` gives `{ x: true, speed: '5s' }`, and no arguments give an empty record. Of a
 * repeated name the last value stays. `Object.fromEntries` makes own properties, so even
 * `__proto__` is an argument like the others.
 */
function readArguments(text: string | undefined): FunctionArguments {
  const pairs = text?.split(',').map(pair => pair.split('=')) ?? []
  return Object.fromEntries(pairs.map(([name, value]) => [name, value ?? true]))
}
