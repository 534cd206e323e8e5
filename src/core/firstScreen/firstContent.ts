import { afterNextFrame } from '../nextFrame'

let settle = () => {}

/** Settles once the page shows what people came for. What stands beside it can wait until then. */
export const firstContent = new Promise<void>(resolve => settle = resolve)
setTimeout(settle, 3000)

/** To be called by whatever has just been drawn for the first time. */
export function contentIsShown(): void {
  afterNextFrame().then(settle)
}
