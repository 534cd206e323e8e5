import type { Ref, VNode } from 'vue'
import type { Note } from '@/core/api/records/note'
import { h, inject } from 'vue'
import { instanceUrl } from '@/core/instance/address'
import { appLink } from '@/core/router/appLink'
import { parseUrl, safeDecodeURIComponent } from '@/core/text/links'
import { shownHost } from '@/core/text/shownHost'
import { inAppBrowser } from '../browser/inAppBrowser'
import { currentNoteKey } from '../card/surroundings'
import { drawOutsideIcon } from './drawOutsideIcon'
import { internalPath } from './internalPath'
import '../links/linkPreview'

/** An address that stands in a text as it is. What leads out of the app asks first, and keeps the note in reach. */
export function drawUrl(url: string, currentNote = inject(currentNoteKey, null)): VNode {
  const address = parseUrl(url)
  if (!address)
    return h('span', url)
  const path = internalPath(address)
  const look = { 'class': '_link url', 'data-link-preview': url, 'rel': 'nofollow noopener' }
  if (path) {
    const link = appLink(path)
    return h('a', { ...look, ...link, onClick: [link.onClick, stop] }, partsOf(address))
  }
  const onClick = (event: MouseEvent) => openOutside(event, url, currentNote)
  return h('a', { ...look, href: url, target: '_blank', onClick, onContextmenu: stop }, [...partsOf(address), drawOutsideIcon()])
}

/** The scheme and host go without saying where they are the instance's own, unless nothing else is there. */
function partsOf({ origin, protocol, hostname, port, pathname, search, hash }: URL): (string | VNode)[] {
  const isOwn = origin === instanceUrl
  const path = safeDecodeURIComponent(pathname)
  return [
    isOwn ? [] : [h('span', `${protocol}//`)],
    isOwn && path !== '/' ? [] : [h('b', shownHost(hostname))],
    isOwn ? path.slice(1) : port ? `:${port}${path}` : path,
    search ? [h('span', safeDecodeURIComponent(search))] : [],
    hash ? [h('i', safeDecodeURIComponent(hash))] : [],
  ].flat()
}

async function openOutside(event: MouseEvent, url: string, note: Ref<Note> | null) {
  event.preventDefault()
  event.stopPropagation()
  if (await inAppBrowser.showLinkWarning(url))
    inAppBrowser.openUrl(url, note?.value)
}

function stop(event: Event) {
  event.stopPropagation()
}
