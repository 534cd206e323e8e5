import { ownPath } from '../text/links'
import { useLinkEvents } from './useLinkEvents'

/** What makes an element a link to a page of the app. To be called while drawing. */
export function appLink(path: string) {
  const { follow, offer } = useLinkEvents()
  return { href: ownPath(path), onClick: follow, onContextmenu: offer }
}
