import { onScopeDispose, reactive, watch } from 'vue'
import { appStream } from '@/core/stream/appStream'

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

  async function saveChanges() {
    const wanted = { ...fields }
    const known = read()
    if (Object.keys(wanted).every(name => wanted[name] === known[name]))
      return
    saves++
    await save(wanted)
    saves--
  }

  watch(() => ({ ...fields }), saveChanges)

  // What could not be saved without a connection is saved once there is one.
  const saveLost = () => void (saves || saveChanges())
  appStream.on('_connected_', saveLost)
  onScopeDispose(() => void appStream.off('_connected_', saveLost))

  return fields
}
