/*
 * Draws a labelled link in one of three ways: as a bare label if the address is refused, as a link
 * within the app, or as one that opens a new tab and bears an icon.
 */
import type { VNode, VNodeArrayChildren } from 'vue'
import { h } from 'vue'
import { appLink } from '@/core/router/appLink'
import { safeWebAddress } from '@/core/text/links'
import { drawOutsideIcon } from './drawOutsideIcon'
import { internalPath } from './internalPath'
import '../links/linkPreview'

/** A link that bears a label. */
export function drawLink(url: string, label: VNodeArrayChildren): VNode {
  const address = safeWebAddress(url)
  if (!address)
    return h('span', label)
  const path = internalPath(new URL(address))
  // The label can say anything, so the title tells the address as it was written.
  const look = { 'class': '_link', 'title': url, 'data-link-preview': url, 'rel': 'nofollow noopener' }
  return path
    ? h('a', { ...look, ...appLink(path) }, label)
    : h('a', { ...look, href: address, target: '_blank' }, [...label, drawOutsideIcon()])
}
