import { askText, runWithWaitingDialog, showError } from '@/core/popups/dialogs'

/**
 * Asks for a name and sends it. What the server refuses isn't lost: it can be mended, and sent again.
 * Gives the name, or undefined when somebody thinks better of it; nothing but blanks counts as that, too.
 */
export async function giveName(question: Parameters<typeof askText>[0], send: (name: string) => Promise<unknown>): Promise<string | undefined> {
  const { result: name } = await askText(question)
  if (!name?.trim())
    return undefined
  try {
    await runWithWaitingDialog(send(name), null, () => {})
    return name
  }
  catch (error) {
    await showError(error)
    return giveName({ ...question, default: name }, send)
  }
}
