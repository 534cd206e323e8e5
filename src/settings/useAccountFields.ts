import { reactive, watch } from 'vue'

/**
 * Fields of the own account, behind the controls of a form: they are saved together at every change. What other
 * windows change shows here too, or the next save would undo it.
 */
export function useAccountFields<Fields extends Record<string, string | boolean | null>>(read: () => Fields, save: (fields: Fields) => Promise<unknown>): Fields {
  const fields = reactive(read()) as Fields
  let saves = 0

  watch(read, (now, before) => {
    // The answer to a save is older than what was changed since.
    if (saves)
      return
    for (const name of Object.keys(now) as (keyof Fields)[]) {
      if (now[name] !== before[name])
        fields[name] = now[name]
    }
  })

  watch(() => ({ ...fields }), async (wanted) => {
    const known = read()
    if (Object.keys(wanted).every(name => wanted[name] === known[name]))
      return
    saves++
    await save(wanted)
    saves--
  })

  return fields
}
