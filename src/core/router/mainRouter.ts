import { nextTick } from 'vue'
import { ownPath } from '../text/links'
import { pageScrollTop, scrollPage } from './pageScroll'
import { Router } from './Router'
import { routes } from './routes'

function documentPath(): string {
  return ownPath(location.pathname) + location.search + location.hash
}

/** The app's router: it follows the browser's address and history. */
export const mainRouter = new Router(routes, documentPath())

/** How far the page was scrolled at each history key. */
const scrollPositions = new Map<string, number>()
let shownKey = mainRouter.getCurrentKey()

const keepScroll = () => void scrollPositions.set(shownKey, pageScrollTop())

function restoreScroll(key: string, again: (position: number) => boolean): void {
  shownKey = key
  const top = scrollPositions.get(key) ?? 0
  const scroll = () => {
    // The reader may have gone on meanwhile.
    if (shownKey === key)
      scrollPage({ top, behavior: 'instant' })
  }
  scroll()
  // The page that is on its way in from the cache is there with the next drawing.
  nextTick(scroll)
  // What the page loads meanwhile may have made it long enough only now.
  if (again(top))
    setTimeout(scroll, 100)
}

history.scrollRestoration = 'manual'
history.replaceState({ key: shownKey }, '', location.href)

mainRouter.on('push', ({ path, key }) => {
  keepScroll()
  history.pushState({ key }, '', ownPath(path))
  restoreScroll(key, top => top !== 0)
})

mainRouter.on('replace', ({ path, key }) => {
  shownKey = key
  history.replaceState({ key }, '', ownPath(path))
})

mainRouter.on('same', () => scrollPage({ top: 0, behavior: 'smooth' }))

window.addEventListener('popstate', ({ state }) => {
  keepScroll()
  // Entries that the app hasn't written have no state.
  mainRouter.replace(documentPath(), state?.key, false)
  restoreScroll(mainRouter.getCurrentKey(), () => true)
})
