import type { Evaluation } from './Evaluation'
import { mostMemory } from './limits'
import { made, sizeOfClosure, sizeOfElement, sizeOfMap, sizeOfRecord, sizeOfStep } from './sizes'
import { LumiScriptError } from './values'

/**
 * What one program holds. No browser tells, and to count all that goes would cost more than the program itself. So once
 * much has been made, the program is looked through: its variables, its timers, its unfinished work, and all to which
 * these lead.
 */
export class Memory {
  private lookAt = 0

  constructor(readonly roots: unknown[], private readonly steps: () => number) {}

  isLookDue(): boolean {
    return this.made() >= this.lookAt
  }

  /** Fails when it's too much. Otherwise it gives back `next`, for what goes on then. */
  * look(next: unknown): Evaluation<unknown> {
    this.lookAt = Infinity
    const found = new Set(this.roots)
    let size = 0
    const take = (thing: unknown) => {
      size += sizeOf(thing)
      if (leadsOn(thing))
        found.add(thing)
    }

    let count = 0
    // It goes on with what is added meanwhile.
    for (const thing of found) {
      takeParts(thing as object, take)
      if (size > mostMemory) {
        this.lookAt = 0
        throw new LumiScriptError('The program holds too much.')
      }
      if (++count % 1000 === 0)
        yield
    }
    this.lookAt = this.made() + Math.max(mostMemory - size, mostMemory / 4)
    return next
  }

  private made(): number {
    return made.bytes + this.steps() * sizeOfStep
  }
}

/** Without its parts. */
function sizeOf(thing: unknown): number {
  if (typeof thing === 'string')
    return thing.length
  if (typeof thing === 'function')
    return sizeOfClosure
  if (Array.isArray(thing))
    return thing.length * sizeOfElement
  return thing instanceof Map ? sizeOfMap : sizeOfRecord
}

/** Numbers and short texts are by far the most, and lead nowhere. */
function leadsOn(thing: unknown): thing is object {
  if (typeof thing !== 'object' || thing === null)
    return false
  const { value } = thing as { value?: unknown }
  return typeof value !== 'number' && !(typeof value === 'string' && value.length < sizeOfRecord)
}

function takeParts(thing: object, take: (part: unknown) => void): void {
  if (Array.isArray(thing)) {
    thing.forEach(take)
  }
  else if (thing instanceof Map || thing instanceof Set) {
    thing.forEach((value: unknown, name: unknown) => {
      take(name)
      take(value)
    })
  }
  else {
    Object.values(thing).forEach(take)
  }
}
