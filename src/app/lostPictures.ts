import { appStream } from '@/core/stream/appStream'

/** Marks pictures that could not be fetched, so that no page shows them as broken, and asks for them again later. */
export function followLostPictures(): void {
  const mark = (isLost: boolean) => ({ target }: Event) => {
    if (target instanceof HTMLImageElement)
      target.toggleAttribute('data-lost', isLost)
  }
  // These events don't bubble, but they can be heard on their way down.
  document.addEventListener('error', mark(true), true)
  document.addEventListener('load', mark(false), true)

  const askAgain = () => document.querySelectorAll('img[data-lost]').forEach(image => image.setAttribute('src', image.getAttribute('src')!))
  appStream.on('_connected_', askAgain)
  window.addEventListener('online', askAgain)
}
