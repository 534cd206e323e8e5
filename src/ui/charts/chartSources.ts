/*
 * Turns the server's statistics into named, coloured series for charts. Each entry of
 * `chartSources` is a function that takes a span and arguments, asks one endpoint and reads its
 * answer into series; `from` makes these functions, and `notes`, `drive` and `instance` build on
 * it for entries that share a shape. The arithmetic is done value by value on whole series, so
 * series that are combined must cover the same span. Nothing is kept between calls.
 */
import type { Endpoint, Params, Result } from '@/core/api/endpoints'
import type { ChartEndpoints, Series } from '@/core/api/endpoints/charts'
import { apiRequest } from '@/core/api/request'

export interface ChartSeries {
  /** shown in the legend and the tooltip */
  name: string
  /** an area is a line with the room below it filled */
  type: 'line' | 'area'
  /** newest first */
  data: Series
  /**
   * Left undefined by some sources, such as those that set local beside remote.
   */
  color?: string
  dashed?: boolean
}

/**
 * `limit` is how many days or hours to ask for, counted in the unit of `span`.
 */
export interface ChartSpan {
  span: 'day' | 'hour'
  limit: number
}

export interface ChartArgs {
  /** of the sources whose names begin with "instance" */
  host?: string
  /** of those that begin with "per-user" */
  user?: { id: string }
  /**
   * Read by `per-user-notes` alone, where it leaves out the line of the sum.
   */
  withoutAll?: boolean
}

/**
 * Green and cyan are the same shade. Where `federation` uses both, one is a filled area and the
 * other a dashed line, which keeps them apart.
 */
const colors = {
  blue: '#31748f',
  green: '#9ccfd8',
  yellow: '#f6c177',
  red: '#eb6f92',
  purple: '#c4a7e7',
  orange: '#ebbcba',
  lime: '#56949f',
  cyan: '#9ccfd8',
}

/** For series that have no colour of their own, by their position. */
export const palette = [colors.blue, colors.green, colors.yellow, colors.red, colors.purple]

/**
 * These three fix the argument order: name, data, then an optional colour.
 */
const line = (name: string, data: Series, color?: string): ChartSeries => ({ name, type: 'line', data, color })
const dashed = (name: string, data: Series, color?: string): ChartSeries => ({ ...line(name, data, color), dashed: true })
const area = (name: string, data: Series, color?: string): ChartSeries => ({ name, type: 'area', data, color })

/**
 * Gives a new series, so the answer itself keeps its positive values. It serves both to subtract
 * within `sum` and to draw losses below zero.
 */
const negative = (series: Series) => series.map(value => -value)
/**
 * Adds series position by position: `[5, 1]` and `[-1, 0]` give `[4, 1]`. The first one sets the
 * length, so the others must be at least as long, or the missing values turn the result into NaN.
 * With no others it returns a copy of the first.
 */
function sum(first: Series, ...others: Series[]) {
  return first.map((value, index) => others.reduce((total, series) => total + series[index]!, value))
}

interface Flow { inc: Series, dec: Series, total: Series }
/**
 * The net change per step, which is negative when more went than came: `inc` 2 and `dec` 3 give
 * -1. `total` isn't needed, so answers without one fit too.
 */
const change = ({ inc, dec }: Pick<Flow, 'inc' | 'dec'>) => sum(inc, negative(dec))

/** Local and remote beside their sum. */
function bothSides(local: Series, remote: Series) {
  // Each series is given as one number per step, already net or total. With 4 local and 2 remote,
  // Combined shows 6.
  return [
    line('Combined', sum(local, remote)),
    area('Local', local),
    area('Remote', remote),
  ]
}

/**
 * `args` may be empty but must be an object, as its fields are read for every source.
 */
type Source = (span: ChartSpan, args: ChartArgs) => Promise<ChartSeries[]>

/** A source asks one endpoint and makes series of the answer. */
function from<E extends keyof ChartEndpoints & Endpoint>(endpoint: E, read: (answer: Result<E>, args: ChartArgs) => ChartSeries[]): Source {
  // Nothing is asked until the source is called, and each call asks anew. A failed request rejects
  // the promise, and `read` is not run.
  return async ({ span, limit }, args) => {
    // Every endpoint is handed the same four fields, with `host` and `userId` undefined where the
    // caller gave none. The cast is there because the parameter types differ from endpoint to
    // endpoint.
    const params = { span, limit, host: args.host, userId: args.user?.id } as unknown as Params<E>
    return read(await apiRequest(endpoint, params) as Result<E>, args)
  }
}

type NoteSide = Result<'charts/notes'>['local']

/**
 * `sides` picks which halves of the answer count: both, local alone or remote alone. It must pick
 * at least one, since the sums start from the first.
 */
function notes(sides: (answer: Result<'charts/notes'>) => NoteSide[]) {
  return from('charts/notes', (answer) => {
    const [first, ...others] = sides(answer) as [NoteSide, ...NoteSide[]]
    // Reads the same series from each chosen side and adds them up. If the net change is 9 locally
    // and 2 remotely, All shows 11; with a single side it is that side's own value.
    const total = (read: (side: NoteSide) => Series) => sum(read(first), ...others.map(read))
    return [
      line('All', total(change), '#888888'),
      area('Renotes', total(({ diffs }) => diffs.renote), colors.green),
      area('Replies', total(({ diffs }) => diffs.reply), colors.yellow),
      area('Normal', total(({ diffs }) => diffs.normal), colors.blue),
      area('With file', total(({ diffs }) => diffs.withFile), colors.purple),
    ]
  })
}

/**
 * The same chart for bytes or for numbers of files, depending on the fields named; both names
 * should be of the same kind. Losses are negated, so they lie below zero: with 8 added and 3
 * removed locally, 5 added and 1 removed remotely, the areas are 8, -3, 5 and -1, and All is 9.
 */
function drive(inc: 'incSize' | 'incCount', dec: 'decSize' | 'decCount') {
  return from('charts/drive', ({ local, remote }) => [
    dashed('All', sum(local[inc], negative(local[dec]), remote[inc], negative(remote[dec]))),
    area('Local +', local[inc]),
    area('Local -', negative(local[dec])),
    area('Remote +', remote[inc]),
    area('Remote -', negative(remote[dec])),
  ])
}

/**
 * Takes pairs of a name and a reader, and draws one area for each. Colours go by position, and
 * there are two of them: a third series would be left without one.
 */
function instance(...series: [name: string, read: (answer: Result<'charts/instance'>) => Series][]) {
  return from('charts/instance', answer => series.map(([name, read], index) => area(name, read(answer), [colors.blue, colors.purple][index])))
}

/**
 * Shared by the charts of the whole server and of a single instance, whose answers name these
 * fields differently. The order of the arguments decides which label each series gets.
 */
function requests(received: Series, succeeded: Series, failed: Series) {
  return [
    area('In', received, colors.blue),
    area('Out (succ)', succeeded, colors.purple),
    area('Out (fail)', failed, colors.yellow),
  ]
}

/** What a chart can show. */
export const chartSources = {
  'federation': from('charts/federation', answer => [
    area('Received', answer.inboxInstances, colors.blue),
    area('Delivered', answer.deliveredInstances, colors.green),
    area('Stalled', answer.stalled, colors.red),
    line('Pub Active', answer.pubActive, colors.purple),
    line('Sub Active', answer.subActive, colors.orange),
    dashed('Pub & Sub', answer.pubsub, colors.cyan),
    dashed('Pub', answer.pub, colors.purple),
    dashed('Sub', answer.sub, colors.orange),
  ]),
  'ap-request': from('charts/ap-request', answer => requests(answer.inboxReceived, answer.deliverSucceeded, answer.deliverFailed)),
  'users': from('charts/users', ({ local, remote }) => bothSides(change(local), change(remote))),
  'users-total': from('charts/users', ({ local, remote }) => bothSides(local.total, remote.total)),
  'active-users': from('charts/active-users', answer => [
    area('Read & Write', answer.readWrite, colors.orange),
    area('Write', answer.write, colors.lime),
    area('Read', answer.read, colors.blue),
    area('< Week', answer.registeredWithinWeek, colors.green),
    area('< Month', answer.registeredWithinMonth, colors.yellow),
    area('< Year', answer.registeredWithinYear, colors.red),
    area('> Week', answer.registeredOutsideWeek, colors.yellow),
    area('> Month', answer.registeredOutsideMonth, colors.red),
    area('> Year', answer.registeredOutsideYear, colors.purple),
  ]),
  'daily-users': from('charts/active-users', ({ readWrite }) => [area('Active', readWrite)]),
  'notes': notes(({ local, remote }) => [local, remote]),
  'local-notes': notes(({ local }) => [local]),
  'remote-notes': notes(({ remote }) => [remote]),
  'notes-total': from('charts/notes', ({ local, remote }) => bothSides(local.total, remote.total)),
  'drive': drive('incSize', 'decSize'),
  'drive-files': drive('incCount', 'decCount'),
  'instance-requests': from('charts/instance', ({ requests: { received, succeeded, failed } }) => requests(received, succeeded, failed)),
  'instance-users': instance(['Users', ({ users }) => change(users)]),
  'instance-users-total': instance(['Users', ({ users }) => users.total]),
  'instance-notes': instance(['Notes', ({ notes }) => change(notes)]),
  'instance-notes-total': instance(['Notes', ({ notes }) => notes.total]),
  'instance-ff': instance(['Following', ({ following }) => change(following)], ['Followers', ({ followers }) => change(followers)]),
  'instance-ff-total': instance(['Following', ({ following }) => following.total], ['Followers', ({ followers }) => followers.total]),
  'instance-drive-usage': instance(['Drive usage', ({ drive }) => sum(drive.incUsage, negative(drive.decUsage))]),
  'instance-drive-usage-total': instance(['Drive usage', ({ drive }) => drive.totalUsage]),
  'instance-drive-files': instance(['Drive files', ({ drive }) => sum(drive.incFiles, negative(drive.decFiles))]),
  'instance-drive-files-total': instance(['Drive files', ({ drive }) => drive.totalFiles]),
  'per-user-notes': from('charts/user/notes', (answer, { withoutAll }) => [
    ...withoutAll ? [] : [line('All', change(answer), '#888888')],
    area('With file', answer.diffs.withFile, colors.purple),
    area('Renotes', answer.diffs.renote, colors.green),
    area('Replies', answer.diffs.reply, colors.yellow),
    area('Normal', answer.diffs.normal, colors.blue),
  ]),
  'per-user-following': from('charts/user/following', ({ local, remote }) => [
    area('Local', local.followings.total),
    area('Remote', remote.followings.total),
  ]),
  'per-user-followers': from('charts/user/following', ({ local, remote }) => [
    area('Local', local.followers.total),
    area('Remote', remote.followers.total),
  ]),
  'per-user-drive': from('charts/user/drive', ({ incSize, decSize }) => [area('Inc', incSize), area('Dec', decSize)]),
} satisfies Record<string, Source>

/**
 * Because the object is checked with `satisfies` instead of being annotated, its keys stay
 * literal. This is therefore the union of the names above, and a new entry joins it by itself.
 */
export type ChartSource = keyof typeof chartSources
