/** Saves a second after a change, and at once when the page is put aside: storing isn't worth it for every key press. */
export class LateSaver {
  private timer: ReturnType<typeof setTimeout> | undefined

  constructor(private readonly save: () => void) {
    document.addEventListener('visibilitychange', this.flush)
    window.addEventListener('pagehide', this.flush)
  }

  schedule(): void {
    this.timer ??= setTimeout(this.flush, 1000)
  }

  flush = (): void => {
    if (this.timer === undefined)
      return
    this.cancel()
    this.save()
  }

  cancel(): void {
    clearTimeout(this.timer)
    this.timer = undefined
  }

  stop(): void {
    this.flush()
    document.removeEventListener('visibilitychange', this.flush)
    window.removeEventListener('pagehide', this.flush)
  }
}
