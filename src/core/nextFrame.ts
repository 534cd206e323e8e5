/** Settles once what has just been drawn is on the screen: other work would only hold it up. Hidden windows draw nothing. */
export function afterNextFrame(): Promise<void> {
  return new Promise((resolve) => {
    requestAnimationFrame(() => setTimeout(resolve))
    setTimeout(resolve, 500)
  })
}
