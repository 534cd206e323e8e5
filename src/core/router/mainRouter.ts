import type { Place } from './place'
import type { RouteDefinition } from './Router'
import { ownPath } from '../text/links'
import { readPlaces, storePlaces } from './keptPlaces'
import { takeStep, writeEntry } from './layers'
import { pageRow, pageScroller } from './pageScroll'
import { currentPlace, restorePlace, shownTabs } from './place'
import { Router } from './Router'
import { scrollToTop } from './scroll'

/** The app's router: it follows the browser's address and history. */
// eslint-disable-next-line import/no-mutable-exports -- whoever imports it sees the router, once there is one
export let mainRouter: Router

function documentPath(): string {
  return ownPath(location.pathname) + location.search + location.hash
}

/** Where each page was left, by history key, the last one at the end. */
const places = readPlaces()
let shownKey: string
/** Where the page is still on its way to. */
let goal: Place | undefined

function keepPlace(): void {
  places.delete(shownKey)
  places.set(shownKey, goal ?? { ...currentPlace(), left: pageRow()?.scrollLeft, tabs: shownTabs() })
}

async function show(key: string, place: Place = places.get(key) ?? { top: 0, rows: [] }): Promise<void> {
  shownKey = key
  goal = place
  await restorePlace(place)
  if (goal === place)
    goal = undefined
}

/** For what stands on the page: the key of its entry in the history, and the way to where it was left. */
export function shownPlace(): { key: string, restore: () => void } {
  return { key: shownKey, restore: () => void show(shownKey) }
}

/** To be called once, with every address of the app. */
export function startMainRouter(routes: RouteDefinition[]): void {
  mainRouter = new Router(routes, documentPath())
  // After a reload it's the same page, also for the entries next to it.
  shownKey = history.state?.key ?? mainRouter.getCurrentKey()
  history.scrollRestoration = 'manual'
  writeEntry('replace', shownKey, location.href)
  if (places.has(shownKey))
    void show(shownKey)

  mainRouter.on('push', ({ path, key }) => {
    keepPlace()
    writeEntry('push', key, ownPath(path))
    // The layout moves the columns to the page.
    void show(key, { top: 0, rows: [], ...places.get(key), left: undefined })
  })

  mainRouter.on('replace', ({ path, key }) => {
    shownKey = key
    writeEntry('replace', key, ownPath(path))
  })

  function store() {
    keepPlace()
    storePlaces(places)
  }
  // A phone may drop what is hidden without another word.
  addEventListener('visibilitychange', () => document.hidden && store())
  addEventListener('pagehide', store)
  // Some browsers bring the whole client back from another site, but begin at its top.
  addEventListener('pageshow', ({ persisted }) => persisted && void show(shownKey))

  mainRouter.on('same', () => scrollToTop(pageScroller(), { behavior: 'smooth' }))

  window.addEventListener('popstate', ({ state }) => {
    if (takeStep(state))
      return
    keepPlace()
    // Entries that the app hasn't written have no state.
    mainRouter.replace(documentPath(), state?.key, false)
    void show(mainRouter.getCurrentKey())
  })
}
