import type { EmojiCodeNode, TextNode, UnicodeEmojiNode } from '@/ui/emoji/emojiText'

interface Container<Type extends string> { type: Type, children: OfmNode[] }
interface Leaf<Type extends string, Props> { type: Type, props: Props }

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
    | Container<'fn'> & Leaf<'fn', { name: string, args: Record<string, string | true> }>
    | { type: 'plain', children: [TextNode] }
    | TextNode | UnicodeEmojiNode | EmojiCodeNode
