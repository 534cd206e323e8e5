import { shallowReactive } from 'vue'
import { catchUpWithAccount } from '@/core/account/catchUp'
import { useUnsaved } from '@/core/drafts/unsaved'
import { taskQueue } from '@/core/taskQueue'

/**
 * Fields of the own account, for `FormFields`. Each choice goes out as soon as it's made, and takes nothing else along.
 * What people type belongs into a `useForm`, and waits for its button.
 */
export function useAccountFields<Fields extends Record<string, unknown>>(
  read: () => Fields,
  /** Changes the account, and tells people when that fails. */
  send: (change: NoInfer<Partial<Fields>>) => Promise<void>,
) {
  /** the latest choice of each field, until the server has answered */
  const choices = shallowReactive(new Map<string, { value: unknown }>())
  useUnsaved({ isUnsaved: () => choices.size > 0 })
  const inTurn = taskQueue(1)

  async function choose(name: string, value: unknown): Promise<void> {
    const choice = { value }
    choices.set(name, choice)
    await inTurn(async () => {
      if (choices.get(name) !== choice)
        return
      // An answer can be lost though the server has done what it was asked for.
      await send({ [name]: value } as Partial<Fields>).catch(() => void catchUpWithAccount())
      if (choices.get(name) === choice)
        choices.delete(name)
    })
  }

  return Object.defineProperties({}, Object.fromEntries(Object.keys(read()).map(name => [name, {
    enumerable: true,
    get: () => choices.has(name) ? choices.get(name)!.value : read()[name],
    set: (value: unknown) => void choose(name, value),
  }]))) as Fields
}
