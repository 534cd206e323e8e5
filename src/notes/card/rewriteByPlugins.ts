import type { ShallowRef } from 'vue'
import type { Note } from '@/core/api/records/note'
import { onMounted, watch } from 'vue'
import { noteViewInterruptors } from '@/plugins/pluginHooks'

/** Shows a note as the plugins want it. One may start when the note has long been shown. */
export function rewriteByPlugins(note: ShallowRef<Note>): void {
  let heard = 0
  let isBusy = false

  async function rewrite(): Promise<void> {
    if (isBusy)
      return
    isBusy = true
    while (heard < noteViewInterruptors.length) {
      const before = note.value
      const after = await noteViewInterruptors[heard++]!.handler(before)
      const changes = Object.entries(after).filter(([name, value]) => JSON.stringify(value) !== JSON.stringify(before[name as keyof Note]))
      // What has happened to the note meanwhile stays.
      if (changes.length)
        note.value = { ...note.value, ...Object.fromEntries(changes) }
    }
    isBusy = false
  }

  onMounted(rewrite)
  watch(() => noteViewInterruptors.length, rewrite)
}
