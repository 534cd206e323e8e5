import type { Ref } from 'vue'
import { computed, onScopeDispose, ref } from 'vue'
import { DraftShelf } from '@/core/drafts/DraftShelf'
import { useDraft } from '@/core/drafts/OpenDraft'
import { readStored, removeStored } from '@/core/storage'

const programs = new DraftShelf<{ code: string }>('programs')

/** The program in the scratchpad. Each window has its own: a new one goes on with what was left, or else begins with a copy of another's. */
export function useKeptProgram(): Ref<string> {
  const copied = ref('')
  /** none until something is written here */
  const own = ref<string>()
  const code = computed({
    get: () => own.value ?? copied.value,
    set: text => void (text !== code.value && (own.value = text)),
  })
  const draft = useDraft(programs, 'scratchpad', () => own.value === undefined ? undefined : { code: own.value })

  async function begin() {
    const left = await draft.open()
    // Once all windows shared one entry.
    own.value ??= left?.code ?? readStored('scratchpad')
    removeStored('scratchpad')
    const [another = ''] = programs.keysFor('scratchpad')
    copied.value = programs.read(another)?.code ?? ''
  }
  begin()

  // The next one goes on with the window that was closed last.
  const save = () => void draft.save()
  addEventListener('pagehide', save)
  onScopeDispose(() => removeEventListener('pagehide', save))
  return code
}
