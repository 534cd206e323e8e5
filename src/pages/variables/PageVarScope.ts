/*
 * Resolves names through a list of layers without copying their Maps, so values added to a layer
 * later are found too. Child scopes put one layer in front and share the same Effort.
 */
import { Effort } from './Effort'
import { PageVarError } from './PageVarError'

/** Where an expression looks for the values of names: innermost layer first. */
export class PageVarScope {
  constructor(
    readonly layerdStates: ReadonlyMap<string, unknown>[],
    readonly name = 'anonymous',
    readonly effort = new Effort(),
  ) {}

  readonly createChildScope = (values: ReadonlyMap<string, unknown>, name?: string): PageVarScope =>
    new PageVarScope([values, ...this.layerdStates], name, this.effort)

  readonly getState = (name: string): unknown => {
    for (const layer of this.layerdStates) {
      const value = layer.get(name)
      // null counts as a value and ends the search; undefined lets it go on to the next layer.
      if (value !== undefined)
        return value
    }
    throw new PageVarError(`No such variable '${name}' in scope '${this.name}'`, { scope: this.layerdStates, missing: name })
  }
}
