import { openModalPageWindow, openPageWindow } from '../popups/dialogs'
import { openLinkMenu } from './linkMenu'
import { useRouter } from './useRouter'

/** Where a link of the app opens its page; `browser` leaves that to the browser. */
export type LinkBehavior = 'window' | 'modalWindow' | 'browser'

/** What clicks on links of the app do. `OvA` has it built in; what stands on a page by the hundred uses bare links. */
export function useLinkEvents(behavior: () => LinkBehavior | undefined = () => undefined) {
  const router = useRouter()
  const pathOf = ({ currentTarget }: MouseEvent) => (currentTarget as HTMLAnchorElement).getAttribute('href')!

  return {
    follow(event: MouseEvent): void {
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
    /** for the right click */
    offer(event: MouseEvent): void {
      event.preventDefault()
      event.stopPropagation()
      if (!window.getSelection()?.toString())
        openLinkMenu(pathOf(event), router, event)
    },
  }
}
