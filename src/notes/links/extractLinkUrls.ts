import type { OfmNode } from '../markup/parser/nodes'

/**
 * The addresses in a text that deserve a preview, each once: two that differ only in their fragment are one page.
 * A silent link asks for no preview.
 */
export function extractLinkUrls(nodes: readonly OfmNode[], respectSilent = true): string[] {
  const urls = new Map<string, string>()
  const visit = (node: OfmNode) => {
    if (node.type === 'url' || (node.type === 'link' && !(respectSilent && node.props.silent))) {
      const page = node.props.url.replace(/#[^#]*$/, '')
      if (!urls.has(page))
        urls.set(page, node.props.url)
    }
    if ('children' in node)
      node.children.forEach(visit)
  }
  nodes.forEach(visit)
  return [...urls.values()]
}
