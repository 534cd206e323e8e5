import type { Ref } from 'vue'
import { ref } from 'vue'
import { onReturn } from '@/core/router/onReturn'
import { useFormDraft } from '@/ui/form/useFormDraft'

interface Edited<T> {
  /** for the page, since a new record has no id yet */
  key: number
  record: T & { id: string | null }
  /** the record as the server has it */
  saved: string
}

/**
 * A list whose records are edited in place, each saved and removed by itself. New ones stand in front, and get their id
 * with the first save. While nothing is typed, the list follows the server whenever its page is shown again.
 */
export function useEditedRecords<T extends object>(server: {
  list: () => Promise<(T & { id: string })[]>
  /** Each rejects after telling people. */
  create: (record: T) => Promise<{ id: string } | void>
  update: (record: T & { id: string }) => Promise<unknown>
  remove: (record: T & { id: string }) => Promise<unknown>
}) {
  let lastKey = 0
  const textOf = (record: object) => JSON.stringify({ ...record, id: undefined })
  const edit = (record: T & { id: string | null }): Edited<T> => ({ key: ++lastKey, record, saved: textOf(record) })
  const isEdited = ({ record, saved }: Edited<T>) => record.id === null || textOf(record) !== saved

  const entries = ref<Edited<T>[]>() as Ref<Edited<T>[] | undefined>
  type Draft = T & { id: string | null }
  const openDraft = useFormDraft<{ records: Draft[] }>('records', {
    changes() {
      const records = entries.value?.filter(({ record, saved }) => textOf(record) !== saved).map(({ record }) => record)
      return records?.length ? { records } : undefined
    },
    restore: ({ records }) => records.forEach(restore),
  })

  /** What was changed of a record that is gone can become a new one. */
  function restore(draft: Draft) {
    const entry = entries.value!.find(({ record }) => record.id !== null && record.id === draft.id)
    if (entry)
      Object.assign(entry.record, draft)
    else
      entries.value!.unshift({ ...edit({ ...draft, id: null }), saved: '' })
  }

  const hasFailed = ref(false)
  const isBusy = ref(false)

  async function load() {
    try {
      entries.value = (await server.list()).map(edit)
      hasFailed.value = false
      await openDraft()
    }
    catch (error) {
      console.warn('The records could not be fetched:', error)
      hasFailed.value = true
    }
  }

  onReturn(async () => {
    const before = entries.value
    const isUntouched = () => before === entries.value && !isBusy.value && !before?.some(isEdited)
    if (!isUntouched())
      return
    const records = await server.list().catch(error => console.warn('The records could not be fetched again:', error))
    if (records && isUntouched()) {
      entries.value = records.map(edit)
      hasFailed.value = false
    }
  })

  async function save(entry: Edited<T>): Promise<boolean> {
    const { record } = entry
    const sent = textOf(record)
    isBusy.value = true
    try {
      if (record.id !== null) {
        await server.update(record as T & { id: string })
      }
      else {
        const known = new Set(entries.value!.map(entry => entry.record.id))
        const created = await server.create(record)
        // A server that doesn't tell the new id shows it in its list.
        record.id = created?.id ?? (await server.list()).find(({ id }) => !known.has(id))?.id ?? null
      }
      entry.saved = sent
      return true
    }
    catch {
      return false
    }
    finally {
      isBusy.value = false
    }
  }

  async function remove(entry: Edited<T>) {
    const place = entries.value!.indexOf(entry)
    entries.value!.splice(place, 1)
    if (entry.record.id === null)
      return
    try {
      await server.remove(entry.record as T & { id: string })
    }
    catch {
      entries.value!.splice(place, 0, entry)
    }
  }

  load()
  return {
    entries,
    hasFailed,
    isBusy,
    load,
    save,
    remove,
    add: (record: T) => void entries.value?.unshift(edit({ ...record, id: null })),
  }
}
