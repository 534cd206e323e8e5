import type { UploadedFile } from './http/requests'
import type { Paging } from '@/core/api/endpoints/paging'
import { fail } from './errors'

/** Tells whether a value of any origin is a `T`. It fits a parameter of the contract only where both take null, or leaving out, or neither does. */
export interface Form<T> {
  (value: unknown): value is T
  /** in a word, for whoever tries the API out */
  type: string
  readonly _empty?: (value: Extract<T, null | undefined>) => void
}

/** A form for each parameter that the contract names. */
export type Forms<P> = P extends unknown ? { [K in keyof P]-?: Form<P[K]> } : never

function form<T>(type: string, fits: (value: any) => boolean): Form<T> {
  return Object.assign((value: unknown) => fits(value), { type }) as Form<T>
}

export const text = form<string>('String', value => typeof value === 'string')
/** for what stands in lists, where one person's long text would be in everybody's way */
export const shortText = form<string>('String', value => typeof value === 'string' && value.length <= 1000)
export const yesOrNo = form<boolean>('Boolean', value => typeof value === 'boolean')
export const number = form<number>('Number', Number.isFinite)
export const whole = form<number>('Number', Number.isSafeInteger)
export const wholeFrom = (least: number, most: number) => form<number>('Number', value => Number.isSafeInteger(value) && value >= least && value <= most)
/** milliseconds, as a moment or a length: the sum of two is still a date */
export const time = form<number>('Number', value => typeof value === 'number' && Math.abs(value) < 4e15)
export const uploadedFile = form<UploadedFile>('Object', value => value?.content instanceof Uint8Array)
/** only for what the instance hands on as it is, or never looks at */
export const anything = form<any>('Any', () => true)

export const oneOf = <const T>(options: readonly T[]) => form<T>(typeof options[0] === 'string' ? 'String' : 'Boolean', value => options.includes(value))
export const listOf = <T>(item: Form<T>) => form<T[]>('Array', value => Array.isArray(value) && value.every(one => item(one)))
export const either = <A, B>(a: Form<A>, b: Form<B>) => form<A | B>(a.type === b.type ? a.type : 'Any', value => a(value) || b(value))
/** `name?: string`: may be left out, and null counts as left out */
export const optional = <T>(given: Form<T>) => form<T | undefined>(given.type, value => value === undefined || given(value))
/** `string | null`: null says something of its own, such as "empty it" */
export const orNull = <T>(given: Form<T>) => form<T | null>(given.type, value => value === null || given(value))

export function recordOf<T extends object>(parts: NoInfer<Forms<T>>): Form<T> {
  return form('Object', value => typeof value === 'object' && value !== null && !Array.isArray(value)
    && Object.entries(parts as Record<string, Form<unknown>>).every(([name, fits]) => fits(value[name])))
}

/** What people call something of theirs. */
export function requireName(name: string | null): string {
  return name?.trim() || fail('NAME_MISSING')
}

/** The parameters of a list that comes in pages: `member({ ...paged, userId: text }, …)`. */
export const paged: Forms<Paging> = {
  // Antennas come all at once, and one more would tell of others. No list may ask for all that it holds.
  limit: optional(wholeFrom(1, 251)),
  untilId: optional(text),
  sinceId: optional(text),
  offset: optional(wholeFrom(0, 1_000_000)),
}

/**
 * Whoever asks may send anything: a handler sees the parameters that its endpoint names, in the right form, and no others.
 * Where one of several sets of parameters can be sent, the first name of each tells which it is.
 */
export function readParameters<P>(forms: Forms<P> | Forms<P>[], given: Record<string, unknown>): P {
  const sets = [forms].flat() as Record<string, Form<unknown>>[]
  const set = sets.find(set => given[Object.keys(set)[0]!] != null) ?? sets[0]!
  const params: Record<string, unknown> = {}
  for (const [name, fits] of Object.entries(set)) {
    const value = given[name] === null && !fits(null) ? undefined : given[name]
    if (!fits(value))
      fail('INVALID_PARAM', { param: name })
    if (value !== undefined)
      params[name] = value
  }
  return params as P
}
