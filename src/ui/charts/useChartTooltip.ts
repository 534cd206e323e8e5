import type { TooltipHandler } from './drawChart'
import type { PopupHandle } from '@/core/popups/popupLayer'
import { onBeforeUnmount, ref, shallowRef } from 'vue'
import { openPopup } from '@/core/popups/popupLayer'

export interface TooltipSeries {
  backgroundColor: string
  borderColor: string
  text: string
}

/** The client's own tooltip in place of the one that the chart library draws: give it the `handler`. */
export function useChartTooltip(): { handler: TooltipHandler, hide: () => void } {
  const showing = ref(false)
  const x = ref(0)
  const y = ref(0)
  const title = ref<string>()
  const series = shallowRef<TooltipSeries[]>()
  let popup: Promise<PopupHandle> | undefined

  onBeforeUnmount(async () => (await popup)?.dispose())

  return {
    /** A chart that is destroyed takes no leave of its tooltip. */
    hide: () => showing.value = false,
    handler({ chart, tooltip }) {
      showing.value = tooltip.opacity !== 0
      if (!showing.value)
        return
      title.value = tooltip.title[0]
      series.value = tooltip.body.map(({ lines }, index) => ({
        backgroundColor: String(tooltip.labelColors[index]!.backgroundColor),
        borderColor: String(tooltip.labelColors[index]!.borderColor),
        text: lines[0]!,
      }))
      const { left, top } = chart.canvas.getBoundingClientRect()
      x.value = left + window.scrollX + tooltip.caretX
      y.value = top + window.scrollY + tooltip.caretY
      popup ??= openPopup(() => import('./OvChartTooltip.vue'), { showing, x, y, title, series })
    },
  }
}
