export interface ActivityDay {
  notes: number
  replies: number
  renotes: number
  total: number
}

const weeks = 21
export const days = weeks * 7

export interface Cell {
  x: number
  /** the weekday, Sunday first */
  y: number
  date: string
  /** the dot's diameter: 1 for half the busiest day and more */
  level: number
  color: string
  /** where the background is dark */
  colorOnDark: string
}

/** One cell for each day, newest first: a column is a week, and today stands in the last one. */
export function heatMap(activity: ActivityDay[], now: Date): Cell[] {
  const peak = Math.max(0, ...activity.map(day => day.total))
  let x = weeks - 1
  return activity.map(({ total }, index) => {
    // By the calendar: some days have 23 or 25 hours.
    const date = new Date(now.getFullYear(), now.getMonth(), now.getDate() - index)
    const weekday = date.getDay()
    const level = peak ? Math.min(1, total / (peak / 2)) : 0
    const hue = weekday === 0 || weekday === 6 ? 275 : 170
    const cell = {
      x,
      y: weekday,
      date: `${date.getFullYear()}/${date.getMonth() + 1}/${date.getDate()}`,
      level,
      color: `hsl(${hue}, ${level * 100}%, ${15 + (1 - level) * 80}%)`,
      colorOnDark: `hsl(${hue}, ${level * 100}%, ${25 + level * 45}%)`,
    }
    if (weekday === 0)
      x--
    return cell
  })
}

export const chartSize = { width: days, height: 60 }

export interface ChartView {
  zoom: number
  offset: number
}

/** The view after the pointer was dragged: up zooms in, sideways moves, and no day leaves its edge. */
export function dragView({ zoom, offset }: ChartView, dx: number, dy: number, dayCount: number): ChartView {
  const newZoom = Math.max(1, zoom - dy / 20)
  return {
    zoom: newZoom,
    offset: Math.max(Math.min(0, offset + dx), -((dayCount - 1) * newZoom - chartSize.width)),
  }
}
