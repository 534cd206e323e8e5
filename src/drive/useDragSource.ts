import { ref } from 'vue'

/** For an element that can be dragged into a folder or a post: `write` puts its record into the event. */
export function useDragSource(write: (event: DragEvent) => void) {
  const dragged = ref(false)

  const listeners = {
    dragstart(event: DragEvent) {
      dragged.value = true
      write(event)
    },
    dragend: () => dragged.value = false,
  }

  return { dragged, listeners }
}
