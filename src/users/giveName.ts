import { askText, runWithWaitingDialog, showError } from '@/core/popups/dialogs'

/**
 * Asks for a name and sends it. What the server refuses isn't lost: it can be mended, and sent again.
 * Gives the name, or undefined when somebody thinks better of it; nothing but blanks counts as that, too.
 */
export async function giveName(title: string, send: (name: string) => Promise<unknown>, present?: string): Promise<string | undefined> {
  const { result: name } = await askText({ title, default: present })
  if (!name?.trim())
    return undefined
  try {
    await runWithWaitingDialog(send(name), null, () => {})
    return name
  }
  catch (error) {
    await showError(error)
    return giveName(title, send, name)
  }
}
