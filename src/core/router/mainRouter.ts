import { ownPath } from '../text/links'
import { Router } from './Router'
import { routes } from './routes'

function documentPath(): string {
  return ownPath(location.pathname) + location.search + location.hash
}

/** The app's router: it follows the browser's address and history. */
export const mainRouter = new Router(routes, documentPath())

const scrollPositions = new Map<string | undefined, number>()

function keyOfEntry(): string | undefined {
  return history.state?.key
}

function restoreScroll(key: string | undefined, again: (position: number) => boolean): void {
  const top = scrollPositions.get(key) ?? 0
  const scroll = () => window.scroll({ top, behavior: 'instant' })
  scroll()
  // What the page loads meanwhile may have made it long enough only now.
  if (again(top))
    setTimeout(scroll, 100)
}

history.scrollRestoration = 'manual'
history.replaceState({ key: mainRouter.getCurrentKey() }, '', location.href)

setInterval(() => scrollPositions.set(keyOfEntry(), window.scrollY), 1000)

mainRouter.on('push', ({ path, key }) => {
  history.pushState({ key }, '', ownPath(path))
  restoreScroll(key, top => top !== 0)
})

mainRouter.on('replace', ({ path, key }) => history.replaceState({ key }, '', ownPath(path)))

mainRouter.on('same', () => window.scroll({ top: 0, behavior: 'smooth' }))

window.addEventListener('popstate', () => {
  const key = keyOfEntry()
  mainRouter.replace(documentPath(), key, false)
  restoreScroll(key, () => true)
})
