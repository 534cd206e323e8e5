import type { NativeContext } from './language/values'
import type { DialogOptions, DialogResult } from '@/core/popups/dialogs'
import { askYesNo, openDialog } from '@/core/popups/dialogs'
import { taskQueue } from '@/core/taskQueue'
import { shortened } from '@/core/text/shortened'
import { i18n } from '@/locales/i18n'

/** After so many, each right after the last, people are asked whether the script may go on. */
const mostInARow = 8
/** milliseconds between two dialogs that count as one right after the other */
const breath = 1000
/** Of what a script has put together: nobody reads more, and drawing the markup of a megabyte would stop the window. */
const mostLetters = 3000

/** Back also leaves the page, since a script may open the next dialog at once. Settles when that has happened. */
function leavePage(depth = 0): Promise<unknown> {
  const left = new Promise(resolve => window.addEventListener('popstate', resolve, { once: true }))
  history.go(-1 - depth)
  // There may be no page before.
  return Promise.race([left, new Promise(resolve => setTimeout(resolve, 500))])
}

export interface DialogHost {
  /** whom people answer, as they read it */
  asker: string
  /** The script belongs to a page, and ends with it: Back leaves that, whatever dialog is open. */
  isOfPage?: boolean
}

/**
 * A dialog with a stranger's words: it says whose they are, so that nobody takes them for the client's own.
 * `written` counts the letters that an author has written by hand: they aren't cut.
 */
export function askedBy(asker: string, { title, text, ...options }: DialogOptions, written = 0): DialogOptions {
  return { ...options, asker, title: title && shortened(title, mostLetters), text: text && shortened(text, written + mostLetters) }
}

class Dialogs {
  readonly inTurn = taskQueue(1)
  isOpen = false
  host: DialogHost = { asker: i18n.ts.yourScript }
  private inARow = 0
  private closedAt = -Infinity

  /** Whoever can't get out of a script's dialogs couldn't do anything else either. */
  async mayOpen(): Promise<boolean> {
    this.inARow = performance.now() - this.closedAt < breath ? this.inARow + 1 : 1
    if (this.inARow <= mostInARow)
      return true
    this.inARow = 1
    const { canceled } = await askYesNo({ type: 'warning', text: i18n.ts.scriptOpensDialogs })
    return canceled
  }

  async open<T>(options: DialogOptions, signal: AbortSignal): Promise<DialogResult<T>> {
    this.isOpen = true
    let left: Promise<unknown> | undefined
    const page = history.state?.key
    const onBack = ({ state }: PopStateEvent) => {
      // Otherwise the page has been left already.
      if (state?.key === page)
        left = leavePage(state?.depth)
    }
    if (this.host.isOfPage)
      window.addEventListener('popstate', onBack, { once: true })
    const result = await openDialog<T>(askedBy(this.host.asker, options), signal)
    // The router hears of Back first, and closes the dialog.
    await new Promise(resolve => setTimeout(resolve))
    window.removeEventListener('popstate', onBack)
    await left
    this.isOpen = false
    this.closedAt = performance.now()
    return result
  }
}

const dialogsOf = new WeakMap<NativeContext, Dialogs>()

function getDialogs(context: NativeContext): Dialogs {
  const dialogs = dialogsOf.get(context) ?? new Dialogs()
  dialogsOf.set(context, dialogs)
  return dialogs
}

/** Says whose script it is, before it runs. */
export function introduce(context: NativeContext, host: DialogHost): void {
  getDialogs(context).host = host
}

/** Whether a script waits for somebody's answer. */
export function hasOpenDialog(context: NativeContext): boolean {
  return dialogsOf.get(context)?.isOpen ?? false
}

/** Opens a dialog for a script when its earlier ones have closed. The script's end takes it away. */
export async function openForScript<T>(context: NativeContext, options: DialogOptions): Promise<DialogResult<T>> {
  const dialogs = getDialogs(context)
  const end = new AbortController()
  const abort = () => end.abort()
  context.registerAbortHandler(abort)
  try {
    return await dialogs.inTurn(async () => {
      if (!end.signal.aborted && !await dialogs.mayOpen())
        context.abort()
      return end.signal.aborted ? { canceled: true } : dialogs.open<T>(options, end.signal)
    })
  }
  finally {
    context.unregisterAbortHandler(abort)
  }
}
