import type { Ref } from 'vue'
import { onBeforeUnmount, onMounted, ref } from 'vue'
import { claimZIndex } from '@/core/popups/popupLayer'

const gap = 8

interface Taken { offset: number, height: number }

/** by kind, each in its own corner */
const takenPlaces: Record<string, Taken[]> = {}

/** For a popup that lies over all others and goes away by itself. Others of its kind stand at some `offset` (px) from it. */
export function usePassingPopup(kind: string, milliseconds: number, element: Readonly<Ref<HTMLElement | null>>) {
  const showing = ref(true)
  const offset = ref(0)
  const timer = setTimeout(() => showing.value = false, milliseconds)
  const taken = takenPlaces[kind] ??= []
  const own: Taken = { offset: 0, height: 0 }

  onMounted(() => {
    own.height = element.value!.offsetHeight + gap
    for (const other of taken.toSorted((one, next) => one.offset - next.offset)) {
      if (own.offset + own.height > other.offset)
        own.offset = other.offset + other.height
    }
    taken.push(own)
    offset.value = own.offset
  })
  onBeforeUnmount(() => {
    clearTimeout(timer)
    taken.splice(taken.indexOf(own), 1)
  })
  return { zIndex: claimZIndex('high'), showing, offset }
}
