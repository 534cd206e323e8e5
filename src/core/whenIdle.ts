/** Settles when the page has nothing else to do. Not every browser can tell. */
export function whenIdle(): Promise<void> {
  return new Promise(resolve => 'requestIdleCallback' in window ? requestIdleCallback(() => resolve()) : setTimeout(resolve, 50))
}
