import type { ShallowRef } from 'vue'
import { shallowRef, watch } from 'vue'

/** The list or antenna that a timeline's page is about, once the server has told of it. */
export function useTimelineOwner<Owner>(id: () => string, ask: (id: string) => Promise<Owner>): Readonly<ShallowRef<Owner | undefined>> {
  const owner = shallowRef<Owner>()
  watch(id, async (asked) => {
    owner.value = undefined
    try {
      const answer = await ask(asked)
      if (asked === id())
        owner.value = answer
    }
    catch (error) {
      // Without its name the timeline is still worth reading.
      console.warn(error)
    }
  }, { immediate: true })
  return owner
}
