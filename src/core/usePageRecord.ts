import type { ShallowRef } from 'vue'
import { shallowRef, watch } from 'vue'
import { isRefusedForGood } from './api/request'
import { retryPause } from './retryPause'
import { onDoubt } from './router/onReturn'
import { useRuns } from './useRuns'

interface PageRecord<Item> {
  /** undefined while loading; a page that changes it puts the new one here */
  record: ShallowRef<Item | undefined>
  /** also during a further try, as `OvError` counts them */
  hasFailed: Readonly<ShallowRef<boolean>>
  /** why the last try failed */
  failure: Readonly<ShallowRef<unknown>>
  load: () => Promise<void>
  /** Looks whether it's still true, and leaves it on the screen meanwhile. Settles after the first try. */
  refresh: () => Promise<void>
}

/** The one thing that a page is about, by the id in its address: loaded at once, again whenever that changes, and looked at anew for whoever comes back. */
export function usePageRecord<Item, Id = string>(id: () => Id | undefined, ask: (id: Id) => Promise<Item>): PageRecord<Item> {
  const record = shallowRef<Item>()
  const hasFailed = shallowRef(false)
  const failure = shallowRef<unknown>()
  const runs = useRuns()

  async function load() {
    const asked = id()
    if (!asked)
      return
    const isLate = runs.begin()
    record.value = undefined
    try {
      const answer = await ask(asked)
      if (isLate())
        return
      record.value = answer
      hasFailed.value = false
    }
    catch (error) {
      console.warn('What the page is about could not be loaded:', error)
      if (!isLate())
        fail(error)
    }
  }

  function fail(error: unknown) {
    record.value = undefined
    failure.value = error
    hasFailed.value = true
  }

  async function refresh() {
    const [asked, shown] = [id(), record.value]
    return asked && shown ? look(asked, shown) : load()
  }

  async function look(asked: Id, shown: Item, failures = 1) {
    const isLate = runs.begin()
    // What somebody has changed meanwhile is newer.
    const isOld = () => isLate() || record.value !== shown
    try {
      const answer = await ask(asked)
      // What hasn't changed isn't drawn anew.
      if (!isOld() && JSON.stringify(answer) !== JSON.stringify(shown))
        record.value = answer
    }
    catch (error) {
      if (isOld())
        return
      // It's gone, or not for this account any more.
      if (isRefusedForGood(error))
        return fail(error)
      // Otherwise the old state is still worth reading, until the server can say more.
      setTimeout(() => isOld() || look(asked, shown, failures + 1), retryPause(failures))
    }
  }

  watch(id, () => {
    hasFailed.value = false
    return load()
  }, { immediate: true })

  onDoubt(refresh)

  return { record, hasFailed, failure, load, refresh }
}
