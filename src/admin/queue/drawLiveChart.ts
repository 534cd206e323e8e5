/*
 * Draws queue samples as lines on a canvas and returns the means to fill and to end the chart. It
 * starts empty, and each `show` replaces all labels and points, taking from every sample the field
 * that a series names as its `measure`. Datasets are matched to `series` by index, so the order of
 * that array must stay the same while the chart lives.
 */
import type { QueueSample } from '@/core/api/streamChannels'
import type { TooltipHandler } from '@/ui/charts/drawChart'
import { CategoryScale, Chart, Filler, LinearScale, LineController, LineElement, PointElement, Tooltip } from 'chart.js'
import { colord } from 'colord'
import { $store } from '@/core/stores/preferences'

// Chart.js has to know the parts a chart uses before it is made; without `Filler`, for one, `fill`
// would have no effect.
Chart.register(CategoryScale, Filler, LinearScale, LineController, LineElement, PointElement, Tooltip)

export interface LiveSeries {
  label: string
  measure: keyof QueueSample
  color: string
  dashed?: boolean
}

export function drawLiveChart(canvas: HTMLCanvasElement, series: readonly LiveSeries[], isPlain: boolean, onTooltip: TooltipHandler) {
  // The theme's colours are read once, so this chart keeps them when dark mode is switched.
  const grid = { color: $store.state.darkMode ? 'rgba(255, 255, 255, 0.1)' : 'rgba(0, 0, 0, 0.1)' }
  const color = getComputedStyle(document.documentElement).getPropertyValue('--fg')
  const border = { color: 'rgba(0, 0, 0, 0)' }
  const chart = new Chart(canvas, {
    type: 'line',
    data: {
      labels: [] as string[],
      datasets: series.map(({ label, color, dashed }) => ({
        label,
        data: [] as number[],
        pointRadius: 0,
        tension: 0.3,
        borderWidth: 2,
        borderColor: color,
        borderJoinStyle: 'round',
        borderDash: dashed ? [5, 5] : [],
        backgroundColor: colord(color).alpha(0.1).toRgbString(),
        fill: !dashed,
      })),
    },
    options: {
      maintainAspectRatio: false,
      animation: false,
      scales: {
        x: { display: !isPlain, grid, border, ticks: { display: false, maxTicksLimit: 10 } },
        y: { display: !isPlain, min: 0, grid, border, ticks: { color, precision: 0 } },
      },
      interaction: { intersect: false, mode: 'index' },
      plugins: { legend: { display: false }, tooltip: { enabled: false, mode: 'index', animation: { duration: 0 }, external: onTooltip } },
    },
  })
  return {
    /** oldest first */
    show(samples: readonly QueueSample[]) {
      // A category axis takes its positions from the labels, so each sample needs one, if only an
      // empty one.
      chart.data.labels = samples.map(() => '')
      series.forEach(({ measure }, index) => chart.data.datasets[index].data = samples.map(sample => sample[measure]))
      chart.update()
    },
    // Chart.js refuses a second chart on a canvas until the first is destroyed.
    destroy: () => chart.destroy(),
  }
}
