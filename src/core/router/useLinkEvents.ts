import type { Router } from './Router'
import { openLinkMenu } from './linkMenu'
import { openModalPageWindow, openPageWindow } from './pageWindows'
import { useRouter } from './useRouter'

/** Where a link of the app opens its page; `browser` leaves that to the browser. */
export type LinkBehavior = 'window' | 'modalWindow' | 'browser'

interface LinkEvents {
  follow: (event: MouseEvent) => void
  /** for the right click */
  offer: (event: MouseEvent) => void
}

const pathOf = ({ currentTarget }: MouseEvent) => (currentTarget as HTMLAnchorElement).getAttribute('href')!

function eventsOf(router: Router, behavior: () => LinkBehavior | undefined): LinkEvents {
  return {
    follow(event) {
      const where = behavior()
      if (where === 'browser')
        return
      event.preventDefault()
      const path = pathOf(event)
      if (where === 'modalWindow')
        openModalPageWindow(path)
      else if (where === 'window' || event.shiftKey)
        openPageWindow(path)
      else
        router.push(path, event.ctrlKey ? 'forcePage' : undefined)
    },
    offer(event) {
      event.preventDefault()
      event.stopPropagation()
      if (!window.getSelection()?.toString())
        openLinkMenu(pathOf(event), router, event)
    },
  }
}

// A timeline holds thousands of links: they share their listeners.
const ordinaryEvents = new WeakMap<Router, LinkEvents>()

/**
 * What clicks on links of the app do. `OvA` has it built in; what stands on a page by the hundred uses bare links.
 * To be called in `setup` or while drawing.
 */
export function useLinkEvents(behavior?: () => LinkBehavior | undefined): LinkEvents {
  const router = useRouter()
  if (behavior)
    return eventsOf(router, behavior)
  const events = ordinaryEvents.get(router) ?? eventsOf(router, () => undefined)
  ordinaryEvents.set(router, events)
  return events
}
