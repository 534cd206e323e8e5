/*
 * Looks for an at sign with a name before the caret, searches for matching people and puts the
 * chosen one into the text. `update` reads the field anew each time, `takeKey` moves through the
 * list it has filled, and `insert` replaces what was typed and closes. Searches and closing share
 * one series of runs, so an answer counts only while nothing newer has happened.
 */
import type { ShallowRef } from 'vue'
import type { UserLite } from '@/core/api/records/user'
import { ref, shallowRef } from 'vue'
import { apiRequest } from '@/core/api/request'
import { replaceInField } from '@/core/text/caret'
import { useRuns } from '@/core/useRuns'

/** Suggests people behind an at sign in a text field. */
export function useMentions(field: Readonly<ShallowRef<HTMLTextAreaElement | null>>) {
  const isOpen = ref(false)
  const users = shallowRef<UserLite[]>([])
  const index = ref(0)
  const runs = useRuns()

  const findQuery = ({ value, selectionStart }: HTMLTextAreaElement) => /@(\w*)$/.exec(value.slice(0, selectionStart))?.[1]

  function close(): void {
    // Makes a search under way late, so that its answer can't fill the list again after closing.
    runs.begin()
    isOpen.value = false
    users.value = []
  }

  async function update(): Promise<void> {
    const query = field.value ? findQuery(field.value) : undefined
    if (query === undefined)
      return close()
    const isLate = runs.begin()
    isOpen.value = true
    index.value = 0
    // Those who don't fit any more mustn't be chosen while the answer is on its way.
    const wanted = query.toLowerCase()
    users.value = query ? users.value.filter(({ username }) => username.toLowerCase().startsWith(wanted)) : []
    // A lone at sign opens the suggestions but gives nothing to search for. The run begun above
    // still outdates an earlier search.
    if (!query)
      return
    const answer = await apiRequest('users/search', { query, limit: 5 }).catch(console.warn)
    if (isLate())
      return
    users.value = Array.isArray(answer) ? answer : []
    index.value = 0
  }

  function insert({ username }: UserLite): void {
    const query = field.value && findQuery(field.value)
    // The loose comparison catches both a missing field and a missing at sign, but lets the empty
    // query through.
    if (query == null)
      return
    replaceInField(field.value!, field.value!.selectionStart - query.length - 1, `@${username} `)
    field.value!.focus()
    close()
  }

  /** Returns whether the key was meant for the suggestions. */
  function takeKey({ key }: KeyboardEvent): boolean {
    if (!isOpen.value)
      return false
    const chosen = users.value[index.value]
    switch (key) {
      case 'ArrowUp':
        index.value = Math.max(index.value - 1, 0)
        return true
      case 'ArrowDown':
        // The inner `Math.max` keeps the index at 0 while the list is empty, where the last index
        // would be -1.
        index.value = Math.min(index.value + 1, Math.max(users.value.length - 1, 0))
        return true
      case 'Tab':
        if (chosen)
          insert(chosen)
        return true
      case 'Enter':
        if (chosen)
          insert(chosen)
        // Without a suggestion Enter is left to the field, whereas Tab is taken as long as the
        // suggestions are open.
        return !!chosen
    }
    return false
  }

  return { isOpen, users, index, update, insert, takeKey, close }
}
