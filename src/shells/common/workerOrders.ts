import { $i } from '@/core/account/account'
import { switchAccountById } from '@/core/account/signIn'
import { mainRouter } from '@/core/router/mainRouter'
import { ownPath } from '@/core/text/links'

/** What the service worker sends when somebody acts on a notification. */
interface WorkerOrder {
  type: 'order'
  order: 'post' | 'push'
  /** the account that the notification was for */
  loginId: string
  /** a path of the client; none stands for the first page */
  url?: string
  /** the properties of the post form */
  options?: object
}

/** Obeys the service worker for as long as the page lives. */
export function obeyWorkerOrders(): void {
  navigator.serviceWorker?.addEventListener('message', ({ data }: MessageEvent<WorkerOrder | null>) => {
    if (data?.type === 'order')
      obey(data)
  })
}

async function obey({ order, loginId, url, options }: WorkerOrder): Promise<void> {
  if (loginId !== $i?.id) {
    await switchAccountById(loginId, url || '/')
    return
  }
  if (order === 'post') {
    const { openPostFormDialog } = await import('@/compose/openPostFormDialog')
    openPostFormDialog(options)
  }
  // Pushing the page that is shown already scrolls it to its top.
  else if (order === 'push' && (!url || url.startsWith('/'))) {
    mainRouter.push(ownPath(url ?? ''))
  }
}
