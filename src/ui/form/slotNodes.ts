import type { VNode } from 'vue'
import { Comment, Fragment, Text } from 'vue'

/** The elements that somebody put into a slot: runs of a `v-for` opened up, comments and blanks left out. */
export function slotElements(nodes: readonly VNode[]): VNode[] {
  return nodes.flatMap((node) => {
    if (node.type === Fragment)
      return slotElements(childNodes(node))
    return node.type === Comment || node.type === Text ? [] : [node]
  })
}

/** What stands inside an element or a component of a slot. */
export function childNodes(node: VNode): VNode[] {
  const { children } = node
  if (Array.isArray(children))
    return children.filter((child): child is VNode => !!child && typeof child === 'object' && 'type' in child)
  if (children && typeof children === 'object')
    return (children as { default?: () => VNode[] }).default?.() ?? []
  return []
}

/** The text of an element of a slot, without its markup. */
export function nodeText(node: VNode): string {
  const text = typeof node.children === 'string' ? node.children : childNodes(node).map(nodeText).join('')
  return text.replace(/\s+/g, ' ').trim()
}
