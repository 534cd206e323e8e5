/*
 * Defines the lines that a live queue chart can draw, tying each label and colour to the sample
 * field it plots.
 */
import type { LiveSeries } from './drawLiveChart'

export const process: LiveSeries = { label: 'Process', measure: 'activeSincePrevTick', color: '#9ccfd8' }
export const active: LiveSeries = { label: 'Active', measure: 'active', color: '#31748f' }
export const waiting: LiveSeries = { label: 'Waiting', measure: 'waiting', color: '#f6c177' }
export const delayed: LiveSeries = { label: 'Delayed', measure: 'delayed', color: '#eb6f92' }
