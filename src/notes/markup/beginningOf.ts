import type { InjectionKey, Ref } from 'vue'
import type { OfmNode } from './parser/nodes'

/** Whether only the first lines of the texts inside are to be seen. */
export const isTextCutKey: InjectionKey<Readonly<Ref<boolean>>> = Symbol('isTextCut')

/** In characters; more than the first lines can hold. */
export const longestBeginning = 3000
/** What a mention, a link or an emoji takes up at least. */
const leafLength = 5

/** So much of a text as its first lines can show: some go on for a megabyte, or mention thousands of people. */
export function beginningOf(tree: readonly OfmNode[]): OfmNode[] {
  let left = longestBeginning
  const cut = (nodes: readonly OfmNode[]): OfmNode[] => {
    const beginning: OfmNode[] = []
    for (const node of nodes) {
      if (left <= 0)
        break
      if (node.type === 'text') {
        beginning.push({ ...node, props: { text: node.props.text.slice(0, left) } })
        left -= node.props.text.length
      }
      else {
        left -= leafLength
        beginning.push('children' in node ? { ...node, children: cut(node.children) } as OfmNode : node)
      }
    }
    return beginning
  }
  return cut(tree)
}
