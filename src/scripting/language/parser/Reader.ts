import type { Expectation } from './SyntaxError'
import { deepestProgram } from '../limits'
import { SyntaxError } from './SyntaxError'

/** Reads something at the reader's place and moves it on, or gives undefined and leaves it there. */
export type Rule<T> = (reader: Reader) => T | undefined

/** What a rule gives that matters only by being there. */
export const nothing = Symbol('nothing')
export type Nothing = typeof nothing

/** A place in a text, and what was learnt on the way there. */
export class Reader {
  at = 0
  /** The farthest place where something else was needed than what stands there. */
  private farthest = 0
  private expected = new Set<Expectation>()
  private depth = 0
  private readonly remembered = new Map<Rule<unknown>, Map<number, { result: unknown, end: number }>>()

  constructor(readonly text: string) {}

  /** Notes that something was looked for here in vain. */
  miss(expectation: Expectation): undefined {
    if (this.at < this.farthest)
      return
    if (this.at > this.farthest) {
      this.farthest = this.at
      this.expected = new Set()
    }
    this.expected.add(expectation)
  }

  match(pattern: RegExp): string | undefined {
    pattern.lastIndex = this.at
    const found = pattern.exec(this.text)?.[0]
    this.at += found?.length ?? 0
    return found
  }

  /** Reads a thing that can stand within itself, and reads it only once at each place, however often it's tried. */
  once<T>(rule: Rule<T>): T | undefined {
    const results = this.remembered.get(rule) ?? new Map<number, { result: unknown, end: number }>()
    this.remembered.set(rule, results)
    const known = results.get(this.at)
    if (known) {
      this.at = known.end
      return known.result as T | undefined
    }
    const start = this.at
    if (++this.depth > deepestProgram)
      throw new SyntaxError([], this.text, start, 'The program is nested too deeply.')
    const result = rule(this)
    this.depth--
    results.set(start, { result, end: this.at })
    return result
  }

  fail(): never {
    throw new SyntaxError([...this.expected], this.text, this.farthest)
  }
}

export function literal(text: string): Rule<Nothing> {
  const expectation: Expectation = { type: 'literal', text, ignoreCase: false }
  return (reader) => {
    if (!reader.text.startsWith(text, reader.at))
      return reader.miss(expectation)
    reader.at += text.length
    return nothing
  }
}

type Parts = Extract<Expectation, { type: 'class' }>['parts']

/** As many characters of a class as there are, but at least so many. */
export function characters(least: number, ...parts: Parts): Rule<string> {
  const expectation: Expectation = { type: 'class', parts, inverted: false, ignoreCase: false }
  const pattern = new RegExp(`[${parts.map(part => typeof part === 'string' ? part : part.join('-')).join('')}]*`, 'y')
  return (reader) => {
    const found = reader.match(pattern)!
    reader.miss(expectation)
    return found.length < least ? undefined : found
  }
}

export function silent(rule: Rule<unknown>): Rule<Nothing> {
  return reader => rule(reader) === undefined ? undefined : nothing
}

type Kept<Rules> = Rules extends readonly [infer First, ...infer Rest]
  ? First extends string | Rule<Nothing> ? Kept<Rest> : First extends Rule<infer T> ? [T, ...Kept<Rest>] : never
  : []

/** One after the other; texts stand for themselves. Gives what they read, without texts and blanks. */
export function sequence<const Rules extends readonly (string | Rule<any>)[]>(...parts: Rules): Rule<Kept<Rules>> {
  const rules = parts.map(part => typeof part === 'string' ? literal(part) : part)
  return (reader) => {
    const start = reader.at
    const results = []
    for (const rule of rules) {
      const result = rule(reader)
      if (result === undefined) {
        reader.at = start
        return undefined
      }
      if (result !== nothing)
        results.push(result)
    }
    return results as Kept<Rules>
  }
}

/** What the first of these gives that fits. */
export function either<T>(...rules: Rule<T>[]): Rule<T> {
  return (reader) => {
    for (const rule of rules) {
      const result = rule(reader)
      if (result !== undefined)
        return result
    }
  }
}

/** Null, where it's missing. */
export function optional<T>(rule: Rule<T>): Rule<T | null> {
  return reader => rule(reader) ?? null
}

export function many<T>(rule: Rule<T>, least = 0): Rule<T[]> {
  return (reader) => {
    const results: T[] = []
    for (let result = rule(reader); result !== undefined; result = rule(reader))
      results.push(result)
    return results.length < least ? undefined : results
  }
}

export function into<T, Result>(rule: Rule<T>, make: (read: T) => Result): Rule<Result> {
  return (reader) => {
    const read = rule(reader)
    return read === undefined ? undefined : make(read)
  }
}
