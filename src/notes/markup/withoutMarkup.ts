import type { OfmNode } from './parser/nodes'
import { parsedText } from './parsedText'

/** What people read of a text where nothing can be bold, big or moving. Emoji stay as they are written. */
export function withoutMarkup(text: string): string {
  return parsedText(text).map(readableText).join('')
}

function readableText(node: OfmNode): string {
  if ('children' in node)
    return node.children.map(readableText).join('')
  switch (node.type) {
    case 'text': return node.props.text
    case 'unicodeEmoji': return node.props.emoji
    case 'emojiCode': return `:${node.props.name}:`
    case 'mention': return node.props.acct
    case 'hashtag': return `#${node.props.hashtag}`
    case 'url': return node.props.url
    case 'search': return node.props.content
    case 'inlineCode':
    case 'blockCode': return node.props.code
    case 'mathInline':
    case 'mathBlock': return node.props.formula
  }
}
