import type { TooltipHandler } from './drawChart'
import { onActivated, onBeforeUnmount, onDeactivated } from 'vue'
import { onNews } from '@/core/events'
import { useChartTooltip } from './useChartTooltip'

interface Drawing {
  destroy: () => void
}

/**
 * Keeps a chart on its canvas while it can be seen, in the colours of the theme. In the page cache it would go on
 * watching the document. `draw` gives nothing as long as there is nothing to show.
 */
export function useDrawing<D extends Drawing>(draw: (onTooltip: TooltipHandler) => D | undefined): { redraw: () => void, drawing: () => D | undefined } {
  const { handler, hide } = useChartTooltip()
  let drawing: D | undefined
  let isSeen = true

  function redraw() {
    hide()
    drawing?.destroy()
    drawing = isSeen ? draw(handler) : undefined
  }

  function show(isShown: boolean) {
    if (isSeen === isShown)
      return
    isSeen = isShown
    redraw()
  }

  onActivated(() => show(true))
  onDeactivated(() => show(false))
  onBeforeUnmount(() => show(false))
  onNews('themeChanged', redraw)

  return { redraw, drawing: () => drawing }
}
