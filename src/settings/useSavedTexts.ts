import { reactive, shallowReactive, watch } from 'vue'
import { taskQueue } from '@/core/taskQueue'

/**
 * Texts that one button saves. What somebody types here stays until it has been saved; all else follows what is saved,
 * wherever that was changed.
 */
export function useSavedTexts<Name extends string>(
  saved: () => Record<Name, string>,
  /** How a typed text reads once it has been saved, if it is to stay as it was typed. */
  onceSaved = (text: string) => text,
) {
  const names = Object.keys(saved()) as Name[]
  const texts = reactive(saved()) as Record<Name, string>
  const edited = shallowReactive(new Set<Name>())
  /** the saved texts that those on the screen stand for */
  const known = saved()
  const inTurn = taskQueue(1)

  function follow() {
    const now = saved()
    for (const name of names) {
      if (!edited.has(name) && now[name] !== known[name])
        texts[name] = known[name] = now[name]
    }
  }
  watch(saved, follow)

  return {
    texts: texts as Readonly<Record<Name, string>>,
    isEdited: () => edited.size > 0,
    edit(name: Name, text: string) {
      texts[name] = text
      edited.add(name)
    },
    /** `send` resolves with the names of those that were taken. */
    save: (send: (texts: Record<Name, string>) => Promise<Name[]>) => inTurn(async () => {
      const sent = { ...texts }
      for (const name of await send(sent)) {
        // What was typed meanwhile is for the next time.
        if (texts[name] === sent[name]) {
          edited.delete(name)
          known[name] = onceSaved(sent[name])
        }
      }
      follow()
    }),
  }
}
