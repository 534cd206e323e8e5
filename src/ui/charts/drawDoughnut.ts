import type { ChartEvent } from 'chart.js'
import type { TooltipHandler } from './drawChart'
import { ArcElement, Chart, DoughnutController, Tooltip } from 'chart.js'
import { colord } from 'colord'
import { palette } from './chartSources'

Chart.register(ArcElement, DoughnutController, Tooltip)

export interface DoughnutPart {
  label: string
  /** any text: what is no colour is replaced */
  color: string | null
  value: number
}

/** Fills the canvas's parent. Destroy the chart when done with it. */
export function drawDoughnut(canvas: HTMLCanvasElement, parts: readonly DoughnutPart[], onTooltip: TooltipHandler, onClick: (part: DoughnutPart) => void): Chart<'doughnut'> {
  return new Chart(canvas, {
    type: 'doughnut',
    data: {
      labels: parts.map(({ label }) => label),
      datasets: [{
        data: parts.map(({ value }) => value),
        backgroundColor: parts.map(({ color }, index) => color && colord(color).isValid() ? color : palette[index % palette.length]),
        borderColor: getComputedStyle(document.documentElement).getPropertyValue('--panel'),
        borderWidth: 2,
        hoverOffset: 0,
      }],
    },
    options: {
      maintainAspectRatio: false,
      layout: { padding: 16 },
      interaction: { intersect: false },
      // The tooltip also tells of the nearest part; a click has to meet one.
      onClick(event: ChartEvent, _nearest: unknown, chart: Chart) {
        const [element] = chart.getElementsAtEventForMode(event.native!, 'nearest', { intersect: true }, false)
        if (element)
          onClick(parts[element.index]!)
      },
      plugins: {
        legend: { display: false },
        tooltip: { enabled: false, mode: 'index', animation: { duration: 0 }, external: onTooltip },
      },
    },
  })
}
