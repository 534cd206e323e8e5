import type { ShallowRef } from 'vue'
import { shallowRef, watch } from 'vue'
import { useRuns } from './useRuns'

interface PageRecord<Item> {
  /** undefined while loading; a page that changes it puts the new one here */
  record: ShallowRef<Item | undefined>
  /** also during a further try, as `OvError` counts them */
  hasFailed: Readonly<ShallowRef<boolean>>
  /** why the last try failed */
  failure: Readonly<ShallowRef<unknown>>
  load: () => Promise<void>
}

/** The one thing that a page is about, by the id in its address: loaded at once, and again whenever that changes. */
export function usePageRecord<Item>(id: () => string | undefined, ask: (id: string) => Promise<Item>): PageRecord<Item> {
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
      if (isLate())
        return
      failure.value = error
      hasFailed.value = true
    }
  }

  watch(id, () => {
    hasFailed.value = false
    return load()
  }, { immediate: true })

  return { record, hasFailed, failure, load }
}
