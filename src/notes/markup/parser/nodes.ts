/*
 * Defines the tree that a text is turned into, and one small constructor for each kind of node.
 * Containers hold further nodes in `children`, leaves hold values in `props`, and links and
 * functions have both. The constructors check nothing: whoever calls them has already cut off
 * marks and decided that the construct is valid.
 */
import type { EmojiCodeNode, TextNode, UnicodeEmojiNode } from '@/ui/emoji/emojiText'

interface Container<Type extends string> { type: Type, children: OfmNode[] }
interface Leaf<Type extends string, Props> { type: Type, props: Props }

/** One piece of a text: what it is, what it carries, and what stands inside it. */
export type OfmNode
  = | Container<'quote' | 'center' | 'bold' | 'small' | 'italic' | 'strike'>
    | Leaf<'search', { query: string, content: string }>
    | Leaf<'blockCode', { code: string, lang: string | null }>
    | Leaf<'inlineCode', { code: string }>
    | Leaf<'mathBlock' | 'mathInline', { formula: string }>
    | Leaf<'mention', { username: string, host: string | null, acct: string }>
    | Leaf<'hashtag', { hashtag: string }>
    | Leaf<'url', { url: string, brackets?: true }>
    | Container<'link'> & Leaf<'link', { silent: boolean, url: string }>
    | Container<'fn'> & Leaf<'fn', { name: string, args: FunctionArguments }>
    | { type: 'plain', children: [TextNode] }
    | TextNode | UnicodeEmojiNode | EmojiCodeNode

/** An argument that was written without a value is true. */
export type FunctionArguments = Record<string, string | true>

/**
 * Typed as `TextNode`, not as the whole union, so that it fits into `PLAIN` and its `text` can be
 * reached without a check.
 */
export const TEXT = (text: string): TextNode => ({ type: 'text', props: { text } })
/**
 * The content becomes a single text node, so markup in it is never read.
 */
export const PLAIN = (text: string): OfmNode => ({ type: 'plain', children: [TEXT(text)] })
export const UNI_EMOJI = (emoji: string): OfmNode => ({ type: 'unicodeEmoji', props: { emoji } })
export const EMOJI_CODE = (name: string): OfmNode => ({ type: 'emojiCode', props: { name } })
export const BOLD = (children: OfmNode[]): OfmNode => ({ type: 'bold', children })
export const SMALL = (children: OfmNode[]): OfmNode => ({ type: 'small', children })
export const ITALIC = (children: OfmNode[]): OfmNode => ({ type: 'italic', children })
export const STRIKE = (children: OfmNode[]): OfmNode => ({ type: 'strike', children })
export const INLINE_CODE = (code: string): OfmNode => ({ type: 'inlineCode', props: { code } })
export const MATH_INLINE = (formula: string): OfmNode => ({ type: 'mathInline', props: { formula } })
export const HASHTAG = (hashtag: string): OfmNode => ({ type: 'hashtag', props: { hashtag } })
/**
 * `acct` is the mention as written, with its `@`; `host` is null when none was written.
 */
export const MENTION = (username: string, host: string | null, acct: string): OfmNode => ({ type: 'mention', props: { username, host, acct } })
export const N_URL = (url: string, brackets = false): OfmNode => ({ type: 'url', props: brackets ? { url, brackets } : { url } })
export const LINK = (silent: boolean, url: string, children: OfmNode[]): OfmNode => ({ type: 'link', props: { silent, url }, children })
export const FN = (name: string, args: FunctionArguments, children: OfmNode[]): OfmNode => ({ type: 'fn', props: { name, args }, children })

export const QUOTE = (children: OfmNode[]): OfmNode => ({ type: 'quote', children })
export const CENTER = (children: OfmNode[]): OfmNode => ({ type: 'center', children })
/**
 * `content` is the whole line, `query` the part before the keyword: `a b search` has the query `a
 * b`.
 */
export const SEARCH = (query: string, content: string): OfmNode => ({ type: 'search', props: { query, content } })
/**
 * `lang` is null when no language was written.
 */
export const CODE_BLOCK = (code: string, lang: string | null): OfmNode => ({ type: 'blockCode', props: { code, lang } })
export const MATH_BLOCK = (formula: string): OfmNode => ({ type: 'mathBlock', props: { formula } })
