import type { ScriptValue } from './values'
import { LumiScriptError } from './values'

/** What has happened to a variable. */
export interface ScopeEvent {
  var: string
  val: ScriptValue
}

type Listener = (event: ScopeEvent) => void

export interface ScopeOptions {
  log?: { add?: Listener, read?: Listener, assign?: Listener }
  /** hears of every variable that is added to the root or assigned there */
  onUpdated?: (name: string, value: ScriptValue) => void
}

/** Where a program looks for its variables: here, then in the scopes around this one. */
export class Scope {
  /** All scopes of a program have the same. */
  readonly opts: ScopeOptions

  /** Most blocks name nothing, and need no `states`. */
  constructor(private states?: Map<string, ScriptValue>, readonly parent?: Scope, private readonly ownName?: string) {
    this.opts = parent?.opts ?? {}
  }

  get name(): string {
    return this.ownName ?? (this.parent ? '<anonymous>' : '<root>')
  }

  /** Innermost first. */
  get layerdStates(): Map<string, ScriptValue>[] {
    this.states ??= new Map()
    return [this.states, ...this.parent?.layerdStates ?? []]
  }

  createChildScope(states?: Map<string, ScriptValue>, name?: string): Scope {
    return new Scope(states, this, name)
  }

  get(name: string): ScriptValue {
    const value = this.find(name) ?? this.failToFind(name)
    this.opts.log?.read?.({ var: name, val: value })
    return value
  }

  add(name: string, value: ScriptValue): void {
    this.opts.log?.add?.({ var: name, val: value })
    this.states ??= new Map()
    if (this.states.has(name))
      throw new LumiScriptError(`Variable '${name}' is alerady exists in scope '${this.name}'`, { scope: this.layerdStates })
    this.set(name, value)
  }

  assign(name: string, value: ScriptValue): void {
    const holder = this.holderOf(name) ?? this.failToFind(name)
    this.opts.log?.assign?.({ var: name, val: value })
    holder.set(name, value)
  }

  private find(name: string): ScriptValue | undefined {
    return this.states?.get(name) ?? this.parent?.find(name)
  }

  private holderOf(name: string): Scope | undefined {
    return this.states?.has(name) ? this : this.parent?.holderOf(name)
  }

  private set(name: string, value: ScriptValue): void {
    this.states!.set(name, value)
    if (!this.parent)
      this.opts.onUpdated?.(name, value)
  }

  private failToFind(name: string): never {
    throw new LumiScriptError(`No such variable '${name}' in scope '${this.name}'`, { scope: this.layerdStates })
  }
}
