import type { StatusbarEntry } from '@/core/stores/preferences'

/** What people have set for a bar; any of it may be missing. */
export type BarProps = StatusbarEntry['props']

/** In milliseconds. Without a number nothing is ever asked. */
export const refreshPeriod = ({ refreshIntervalSec }: BarProps) => Math.max(5000, (refreshIntervalSec ?? Number.NaN) * 1000)
