/** What fades away has gone for its reader: no key or press reaches it, and screen readers no longer tell of it. */
export function withdraw(element: Element): void {
  element.toggleAttribute('inert', true)
  element.ariaHidden = 'true'
}
