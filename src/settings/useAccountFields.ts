import type { OwnAccount } from '@/core/api/records/account'
import { computed, nextTick, onScopeDispose, shallowReactive } from 'vue'
import { renewAccount } from '@/core/account/account'
import { isAPIError } from '@/core/api/request'
import { appStream } from '@/core/stream/appStream'
import { taskQueue } from '@/core/taskQueue'
import { useUnsaved } from '@/core/unsaved'
import { refused } from '@/ui/form/formSchema'

/**
 * Fields of the own account, behind the controls of a form: they are saved together at every change. Only what was
 * changed here and isn't saved yet belongs to the form, all else is as the account has it now.
 */
export function useAccountFields<Fields extends Record<string, unknown>>(
  read: () => Fields,
  /** Sends them to the server, and tells people when that fails. Resolves with the account, or what has changed of it. */
  send: (fields: Fields) => Promise<Partial<OwnAccount>>,
): { values: Fields, /** sends them also when nothing was changed */ save: () => Promise<void> } {
  const known = computed(read)
  const changed = shallowReactive(new Map<string, unknown>())
  const refusedNames = shallowReactive(new Set<string>())
  const inTurn = taskQueue(1)
  useUnsaved({ isUnsaved: () => changed.size > 0 })

  async function sendAll() {
    const sent = new Map(changed)
    let isRefused = false
    try {
      await renewAccount(send({ ...known.value, ...Object.fromEntries(sent) }))
    }
    catch (error) {
      // Without an answer it's kept, and sent with the next connection.
      if (!isAPIError(error))
        return
      isRefused = true
    }
    for (const [name, value] of sent) {
      // It may have been changed again since.
      if (changed.get(name) !== value)
        continue
      changed.delete(name)
      if (isRefused)
        refusedNames.add(name)
    }
  }

  const saveChanges = () => inTurn(async () => {
    // What else changes at this moment goes along.
    await nextTick()
    if (changed.size)
      await sendAll()
  })

  appStream.on('_connected_', saveChanges)
  onScopeDispose(() => void appStream.off('_connected_', saveChanges))

  const values: object = Object.defineProperties({ [refused]: refusedNames }, Object.fromEntries(Object.keys(known.value).map(name => [name, {
    enumerable: true,
    get: () => changed.has(name) ? changed.get(name) : known.value[name],
    set(value: unknown) {
      refusedNames.delete(name)
      changed.set(name, value)
      saveChanges()
    },
  }])))
  return { values: values as Fields, save: () => inTurn(sendAll) }
}
