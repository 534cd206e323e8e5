import type { ScriptValue } from './values'
import { LumiScriptError } from './values'

export type ScopeEvent = 'add' | 'read' | 'assign'

export interface ScopeOptions {
  log?: (kind: ScopeEvent, params: { var: string, val: ScriptValue }) => void
  /** hears of every variable that is added to the root or assigned there */
  onUpdated?: (name: string, value: ScriptValue) => void
}

/** Where a program looks for its variables: innermost layer first. The last one is the root's, in every scope. */
export class Scope {
  /** only those of the root count */
  opts: ScopeOptions = {}
  readonly name: string
  private readonly root: Scope

  constructor(readonly layerdStates: Map<string, ScriptValue>[] = [], readonly parent?: Scope, name?: string) {
    this.root = parent?.root ?? this
    this.name = name ?? (layerdStates.length === 1 ? '<root>' : '<anonymous>')
  }

  createChildScope(states: Map<string, ScriptValue> = new Map(), name?: string): Scope {
    return new Scope([states, ...this.layerdStates], this, name)
  }

  get(name: string): ScriptValue {
    for (const layer of this.layerdStates) {
      const value = layer.get(name)
      if (value) {
        this.log('read', name, value)
        return value
      }
    }
    return this.failToFind(name)
  }

  add(name: string, value: ScriptValue): void {
    this.log('add', name, value)
    const states = this.layerdStates[0]!
    if (states.has(name))
      throw new LumiScriptError(`Variable '${name}' is alerady exists in scope '${this.name}'`, { scope: this.layerdStates })
    states.set(name, value)
    if (!this.parent)
      this.onUpdated(name, value)
  }

  assign(name: string, value: ScriptValue): void {
    const layer = this.layerdStates.find(states => states.has(name)) ?? this.failToFind(name)
    layer.set(name, value)
    this.log('assign', name, value)
    if (layer === this.layerdStates.at(-1))
      this.onUpdated(name, value)
  }

  log(kind: ScopeEvent, name: string, value: ScriptValue): void {
    this.root.opts.log?.(kind, { var: name, val: value })
  }

  onUpdated(name: string, value: ScriptValue): void {
    this.root.opts.onUpdated?.(name, value)
  }

  private failToFind(name: string): never {
    throw new LumiScriptError(`No such variable '${name}' in scope '${this.name}'`, { scope: this.layerdStates })
  }
}
