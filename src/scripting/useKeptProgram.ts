import type { Ref } from 'vue'
import type { TakenDraft } from '@/core/DraftShelf'
import { onScopeDispose, ref, watch } from 'vue'
import { DraftShelf } from '@/core/DraftShelf'
import { LateSaver } from '@/core/LateSaver'
import { readStored, removeStored } from '@/core/storage'

const programs = new DraftShelf<{ code: string }>('programs', ({ code }) => !code)

/** The program in the scratchpad. Each window has its own, and a new one goes on with what was left. */
export function useKeptProgram(): Ref<string> {
  const code = ref('')
  let held: TakenDraft<{ code: string }> | undefined
  let isLeft = false
  const saver = new LateSaver(() => held && programs.write(held.key, { code: code.value }))

  async function open() {
    held = await programs.open('scratchpad')
    // Once all windows shared it.
    code.value ||= held.content?.code ?? readStored('scratchpad') ?? ''
    removeStored('scratchpad')
    if (isLeft)
      held.letGo()
  }
  open()

  watch(code, () => saver.schedule())
  onScopeDispose(() => {
    isLeft = true
    saver.stop()
    if (!held)
      return
    programs.tidy(held.key)
    held.letGo()
  })
  return code
}
