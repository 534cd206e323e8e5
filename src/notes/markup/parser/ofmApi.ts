import type { OfmNode } from './nodes'
import { parseEmojiText } from '@/ui/emoji/emojiText'
import * as constructors from './nodes'
import { parse } from './parse'

type Tree = OfmNode | readonly OfmNode[]

const isList = (tree: Tree): tree is readonly OfmNode[] => Array.isArray(tree)
const blockTypes = new Set<OfmNode['type']>(['quote', 'search', 'blockCode', 'mathBlock', 'center'])

/** Everything that can be done with OFM, the markup of all texts, apart from drawing it. */
export const ofmApi = {
  ...constructors,
  parse,
  /** Finds only emoji: for names and other texts whose markup shows as typed. */
  parseSimple: parseEmojiText as (text: string) => OfmNode[],
  toString: (tree: Tree) => isList(tree) ? listMarkup(tree) : nodeMarkup(tree),
  inspect,
  extract,
}

/** Visits every node in the order of the text, a node before what stands inside it. */
export function inspect(tree: Tree, visit: (node: OfmNode) => void): void {
  for (const node of isList(tree) ? tree : [tree]) {
    visit(node)
    if ('children' in node)
      inspect(node.children, visit)
  }
}

export function extract<Found extends OfmNode = OfmNode>(tree: Tree, predicate: ((node: OfmNode) => node is Found) | ((node: OfmNode) => boolean)): Found[] {
  const found: Found[] = []
  inspect(tree, node => predicate(node) && found.push(node as Found))
  return found
}

/** Who is mentioned in a text, each as often as written. */
export function extractMentions(tree: Tree) {
  return extract(tree, node => node.type === 'mention').map(({ props }) => props)
}

/** A block stands on lines of its own. */
function listMarkup(nodes: readonly OfmNode[]): string {
  return nodes.map((node, index) => {
    const touchesBlock = index > 0 && (blockTypes.has(node.type) || blockTypes.has(nodes[index - 1]!.type))
    return (touchesBlock ? '\n' : '') + nodeMarkup(node)
  }).join('')
}

function nodeMarkup(node: OfmNode): string {
  const inner = 'children' in node ? listMarkup(node.children) : ''
  switch (node.type) {
    case 'quote': return inner.split('\n').map(line => `> ${line}`).join('\n')
    case 'search': return node.props.content
    case 'blockCode': return `\`\`\`${node.props.lang ?? ''}\n${node.props.code}\n\`\`\``
    case 'mathBlock': return `\\[\n${node.props.formula}\n\\]`
    case 'center': return `<center>\n${inner}\n</center>`
    case 'emojiCode': return `:${node.props.name}:`
    case 'unicodeEmoji': return node.props.emoji
    case 'bold': return `**${inner}**`
    case 'small': return `<small>${inner}</small>`
    case 'italic': return `<i>${inner}</i>`
    case 'strike': return `~~${inner}~~`
    case 'inlineCode': return `\`${node.props.code}\``
    case 'mathInline': return `\\(${node.props.formula}\\)`
    case 'mention': return node.props.acct
    case 'hashtag': return `#${node.props.hashtag}`
    case 'url': return node.props.brackets ? `<${node.props.url}>` : node.props.url
    case 'link': return `${node.props.silent ? '?' : ''}[${inner}](${node.props.url})`
    case 'fn': return `$[${node.props.name}${argumentsMarkup(node.props.args)} ${inner}]`
    case 'plain': return `<plain>\n${inner}\n</plain>`
    case 'text': return node.props.text
    default: throw new Error('unknown ofm node')
  }
}

function argumentsMarkup(args: constructors.FunctionArguments): string {
  const pairs = Object.entries(args).map(([name, value]) => value === true ? name : `${name}=${value}`)
  return pairs.length ? `.${pairs.join(',')}` : ''
}
