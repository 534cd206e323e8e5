import { onUnmounted, ref } from 'vue'
import { deckEvents } from '@/core/events'
import { swapDeckColumns } from './deck'
import { changeDeck } from './profile'

const dataType = 'ov_deck_column'

/** Lets people drag a column by its header onto another one, with which it changes places. */
export function useColumnDrag(id: string) {
  const isDragged = ref(false)
  const isOver = ref(false)
  /** Some column is under way: whatever lies in this one mustn't catch it. */
  const isReady = ref(false)

  let beginning: ReturnType<typeof setTimeout> | undefined
  const onStart = () => void (isReady.value = true)
  const onEnd = () => {
    // It may be over before it counts.
    clearTimeout(beginning)
    isDragged.value = isOver.value = isReady.value = false
  }
  deckEvents.on('column.dragStart', onStart).on('column.dragEnd', onEnd)
  onUnmounted(() => {
    deckEvents.off('column.dragStart', onStart).off('column.dragEnd', onEnd)
    clearTimeout(beginning)
    // Another window may have removed what is dragged in this one.
    if (isDragged.value)
      deckEvents.emit('column.dragEnd')
  })

  const handle = {
    dragstart({ dataTransfer }: DragEvent) {
      dataTransfer!.effectAllowed = 'move'
      dataTransfer!.setData(dataType, id)
      // The picture that follows the pointer is taken first.
      beginning = setTimeout(() => {
        isDragged.value = true
        deckEvents.emit('column.dragStart')
      }, 10)
    },
    dragend: () => void deckEvents.emit('column.dragEnd'),
  }

  const target = {
    dragover(event: DragEvent) {
      // A form within the column may want the file.
      if (event.defaultPrevented)
        return
      event.preventDefault()
      isOver.value = !isDragged.value && event.dataTransfer!.types[0] === dataType
      event.dataTransfer!.dropEffect = isOver.value ? 'move' : 'none'
    },
    dragleave: () => void (isOver.value = false),
    drop(event: DragEvent) {
      const dropped = event.dataTransfer!.getData(dataType)
      if (!dropped)
        return
      event.preventDefault()
      // The column that was dragged may hear of no end.
      deckEvents.emit('column.dragEnd')
      changeDeck(deck => swapDeckColumns(deck, id, dropped))
    },
  }

  return { isDragged, isOver, isReady, handle, target }
}
