/*
 * Draws time series as a line or bar chart whose x axis is real time. Each list of counts becomes
 * points dated backwards from `now`, and the colours are read from the theme at the moment of
 * drawing, so a new theme needs a new chart. The library's own tooltip is turned off: its state
 * goes to the caller's handler, while the guide plugin marks the same active point on the canvas.
 */
import type { ChartDataset, Plugin, TooltipModel } from 'chart.js'
import type { ChartSeries, ChartSpan } from './chartSources'
import {
  BarController,
  BarElement,
  Chart,
  Filler,
  Legend,
  LinearScale,
  LineController,
  LineElement,
  PointElement,
  TimeScale,
  Tooltip,
} from 'chart.js'
import zoom from 'chartjs-plugin-zoom'
import { colord } from 'colord'
import { $store } from '@/core/stores/preferences'
import { palette } from './chartSources'
import 'chartjs-adapter-date-fns'

// Chart.js throws when a chart uses a controller or scale that isn't registered, so this has to
// run before the first chart is built.
Chart.register(BarController, BarElement, Filler, Legend, LinearScale, LineController, LineElement, PointElement, TimeScale, Tooltip, zoom)

/**
 * What is left out counts as false. `detailed` adds tick labels, the legend, panning and zooming;
 * `plain` hides both axes and gives every series the accent colour.
 */
export interface ChartLook {
  detailed?: boolean
  stacked?: boolean
  bar?: boolean
  plain?: boolean
}

/**
 * Asks for no more of the chart than its canvas, so one handler serves charts of different types.
 */
export type TooltipHandler = (context: { chart: Pick<Chart, 'canvas'>, tooltip: TooltipModel<any> }) => void

/**
 * Reads the store at each call: the guide follows a change of theme at the next draw, but the grid
 * keeps the colour it was built with.
 */
const tint = (opacity: number) => `rgba(${$store.state.darkMode ? '255, 255, 255' : '0, 0, 0'}, ${opacity})`

/** A line through what the pointer is at. */
const guide: Plugin = {
  id: 'guide',
  // Runs before the chart's own drawing, so the line lies beneath the curves.
  beforeDraw({ ctx, scales, tooltip }) {
    const [active] = tooltip?.getActiveElements() ?? []
    if (!active)
      return
    // Without save and restore, the line's width and colour would stay set for what is drawn next.
    ctx.save()
    ctx.beginPath()
    ctx.moveTo(active.element.x, scales.y!.bottom)
    ctx.lineTo(active.element.x, scales.y!.top)
    ctx.lineWidth = 1
    ctx.strokeStyle = tint(0.2)
    ctx.stroke()
    ctx.restore()
  },
}

/** Fills the canvas's parent with what the server has counted, each list newest first, up to the time `now`. Destroy the chart when done with it. */
export function drawChart(canvas: HTMLCanvasElement, series: ChartSeries[], { span, limit }: ChartSpan, now: Date, look: ChartLook, onTooltip: TooltipHandler): Chart {
  const { detailed = false, stacked = false, bar = false, plain = false } = look
  // Gives the start of a local day or hour. The Date constructor carries values below the range
  // over: on 4 May, 4 days ago is day 0 of May, which is 30 April.
  const timeOf = (unitsAgo: number) => (span === 'day'
    ? new Date(now.getFullYear(), now.getMonth(), now.getDate() - unitsAgo)
    : new Date(now.getFullYear(), now.getMonth(), now.getDate(), now.getHours() - unitsAgo)).getTime()

  // A canvas can't resolve CSS variables, so their values are looked up here.
  const theme = getComputedStyle(document.documentElement)
  const ticks = { display: detailed, color: theme.getPropertyValue('--fg') }
  const grid = { color: tint(0.1) }
  const border = { color: 'rgba(0, 0, 0, 0)' }

  // With `parsing: false` the library takes the points as they are, in ascending order of x: hence
  // the `reverse()` of lists that begin with the newest. The axis starts at `timeOf(limit)` even
  // if a list is shorter.
  return new Chart(canvas, {
    type: bar ? 'bar' : 'line',
    data: {
      datasets: series.map(({ name, type, data, color, dashed }, index) => {
        // The palette starts over when there are more series than colours. The index counts all
        // series, also those that bring their own colour.
        const ownColor = plain ? theme.getPropertyValue('--accent') : color ?? palette[index % palette.length]!
        return {
          parsing: false,
          label: name,
          data: data.map((y, unitsAgo) => ({ x: timeOf(unitsAgo), y })).reverse(),
          tension: 0.3,
          pointRadius: 0,
          pointHoverRadius: 5,
          pointHoverBorderWidth: 2,
          borderWidth: bar ? 0 : 2,
          borderColor: ownColor,
          borderDash: dashed ? [5, 5] : [],
          borderJoinStyle: 'round',
          borderRadius: bar ? 3 : undefined,
          backgroundColor: bar ? ownColor : colord(ownColor).alpha(0.1).toRgbString(),
          fill: type === 'area',
          clip: 8,
          barPercentage: 0.9,
          categoryPercentage: 0.9,
        } as ChartDataset
      }),
    },
    options: {
      maintainAspectRatio: false,
      layout: { padding: { left: 0, right: 8, top: 0, bottom: 0 } },
      scales: {
        x: {
          display: !plain,
          type: 'time',
          stacked,
          offset: false,
          time: { unit: span === 'day' ? 'month' : 'day', tooltipFormat: span === 'day' ? 'PP' : 'PPp' },
          grid,
          border,
          ticks: { ...ticks, maxRotation: 0, autoSkipPadding: 16, stepSize: 1 },
          min: timeOf(limit),
        },
        y: { display: !plain, position: 'left', stacked, suggestedMax: plain ? undefined : 50, grid, border, ticks },
      },
      interaction: { intersect: false, mode: 'index' },
      animation: false,
      plugins: {
        legend: { display: detailed, position: 'bottom', labels: { boxWidth: 16, color: ticks.color } },
        tooltip: { enabled: false, mode: 'index', animation: { duration: 0 }, external: onTooltip },
        zoom: detailed
          ? {
              pan: { enabled: true, mode: 'x' },
              zoom: { wheel: { enabled: true }, pinch: { enabled: true }, drag: { enabled: false }, mode: 'x' },
              limits: { x: { min: 'original', max: 'original' }, y: { min: 'original', max: 'original' } },
            }
          : undefined,
      },
    },
    plugins: [guide],
  })
}
