import type { Effort } from './Effort'
import { PageVarError } from './PageVarError'

/** Where an expression looks for the values of names: innermost layer first. */
export class PageVarScope {
  constructor(private readonly layers: ReadonlyMap<string, unknown>[], readonly effort: Effort) {}

  readonly createChildScope = (values: ReadonlyMap<string, unknown>): PageVarScope =>
    new PageVarScope([values, ...this.layers], this.effort)

  readonly getState = (name: string): unknown => {
    for (const layer of this.layers) {
      const value = layer.get(name)
      if (value !== undefined)
        return value
    }
    throw new PageVarError(`No such variable '${name}'`, { missing: name })
  }
}
