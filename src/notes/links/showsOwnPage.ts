/**
 * Whether a page from outside has sent its frame on to an address of the client's own origin. There the whole client
 * would stand in a card, signed in, and be answered by accident.
 */
export function showsOwnPage({ contentDocument }: HTMLIFrameElement): boolean {
  // Pages of other origins have none to show.
  return contentDocument !== null && contentDocument.URL !== 'about:blank'
}
