import { askText } from '@/core/popups/dialogs'

/** Asks for a text and sends it, with whatever else is given. What was refused stands in the field the next time. */
export function askAndSend<Rest extends unknown[]>(question: Parameters<typeof askText>[0], send: (text: string, ...rest: Rest) => Promise<unknown>) {
  let refused = ''
  return async (...rest: Rest): Promise<void> => {
    const { canceled, result } = await askText({ ...question, default: refused })
    if (canceled)
      return
    refused = result ?? ''
    try {
      await send(refused, ...rest)
      refused = ''
    }
    catch {
      // Whoever sends it says so.
    }
  }
}
