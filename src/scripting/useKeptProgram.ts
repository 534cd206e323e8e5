import type { Ref } from 'vue'
import { ref } from 'vue'
import { DraftShelf } from '@/core/DraftShelf'
import { readStored, removeStored } from '@/core/storage'
import { useDraft } from '@/ui/form/useDraft'

const programs = new DraftShelf<{ code: string }>('programs', ({ code }) => !code)

/** The program in the scratchpad. Each window has its own: a new one goes on with what was left, or else begins with a copy of another's. */
export function useKeptProgram(): Ref<string> {
  const code = ref('')
  let copied = ''
  const draft = useDraft(programs, 'scratchpad', () => code.value === copied ? undefined : { code: code.value })

  async function begin() {
    const left = await draft.open()
    const [another = ''] = left ? [] : programs.keysFor('scratchpad')
    copied = programs.read(another)?.code ?? ''
    // Once all windows shared one entry.
    code.value ||= left?.code ?? (copied || (readStored('scratchpad') ?? ''))
    removeStored('scratchpad')
  }
  begin()
  return code
}
