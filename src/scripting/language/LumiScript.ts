import type { Evaluation, Result } from './Evaluation'
import type { ScriptNode, StaticNode } from './nodes'
import type { ScopeEvent } from './Scope'
import type { FnValue, NativeContext, NativeFunction, ScriptFunction, ScriptValue } from './values'
import { evaluate } from './evaluate'
import { after, isWaiting, keep, letGo, stepOf, valueOf } from './Evaluation'
import { std } from './library/std'
import { mostAtOnce } from './limits'
import { Runner } from './Runner'
import { Scope } from './Scope'
import { assertString, FN_NATIVE, LumiScriptError, NULL, NUM, STR, unWrapRet } from './values'

// How to use it. Whoever runs scripts within the app takes `createInterpreter` (scripting/createInterpreter.ts), which
// adds the app's functions, its dialogs and the end at signing out; in a component `useInterpreters` ends them, too.
//
//     const script = createInterpreter({ asker: 'Amy', storageKey: `pages:${page.id}`, globals: { 'OvPages:chart': FN_NATIVE(…) } })
//     script.scope.opts.onUpdated = () => evaluateAgain()  // hears of the program's global variables
//     await script.exec(parse(source))                     // rejects with the first failure
//     script.execFn(fn, [STR('x')])                        // a function that the program has handed over
//     script.abort()                                       // for good, with its timers and dialogs
//
// A native function gets values and gives a value, a promise of one, or nothing. While a script computes for long it
// pauses, so that the page goes on; nothing of that script runs meanwhile. Keep interpreters out of Vue's proxies.

/** What somebody can hear of while a program runs. */
interface LogEvents {
  'node': { node: ScriptNode }
  'block:enter': { scope: string }
  'block:return': { scope: string, val: ScriptValue }
  'block:leave': { scope: string, val: ScriptValue }
  'var:add': ScopeEvent
  'var:read': ScopeEvent
  'var:write': ScopeEvent
  /** the value of the last statement, at the end */
  'end': { val: ScriptValue }
  /** Nothing of it runs any more, and no timer or dialog is left. */
  'rest': object
}

export interface LumiScriptOptions {
  /** Asks the person for a text. */
  in?: (prompt: string, context: NativeContext) => Promise<string | null>
  /** Takes what the script prints. */
  out?: (value: ScriptValue) => void
  /** A listener for each event that matters: there are several for each step, and the others cost nothing. */
  log?: { [Kind in keyof LogEvents]?: (params: LogEvents[Kind]) => void }
  maxStep?: number
}

/** Runs a program's syntax tree. It reaches the values handed to it and nothing else. */
export class LumiScript {
  readonly vars: Record<string, ScriptValue>
  readonly scope: Scope
  readonly log: NonNullable<LumiScriptOptions['log']>
  readonly runner = new Runner(() => this.abortHandlers.size || this.log.rest?.({}))
  private readonly maxStep: number
  /** those of its timers and dialogs, with what each still needs */
  private readonly abortHandlers = new Map<() => void, unknown>()
  private readonly end = new AbortController()
  /** tells whoever has made it of its end */
  readonly signal = this.end.signal

  constructor(vars: Record<string, ScriptValue>, readonly opts: LumiScriptOptions = {}) {
    const print = FN_NATIVE(([value = NULL]) => void opts.out?.(value))
    const readline = FN_NATIVE(async ([prompt], context) => {
      assertString(prompt)
      const answer = await opts.in?.(prompt.value, context)
      return typeof answer === 'string' ? STR(answer) : NULL
    })
    // A program can change a number that it was given: its own π, and nobody else's.
    this.vars = { ...vars, ...std, 'Math:PI': NUM(Math.PI), print, readline }
    this.scope = new Scope(new Map(Object.entries(this.vars)))
    this.runner.memory.roots.push(this.scope, this.abortHandlers)
    this.log = opts.log ?? {}
    this.scope.opts.log = { add: this.log['var:add'], read: this.log['var:read'], assign: this.log['var:write'] }
    this.maxStep = opts.maxStep || Infinity
  }

  get stepCount(): number {
    return this.runner.steps
  }

  get stop(): boolean {
    return this.runner.hasStopped
  }

  /** Runs a program until its end, and rejects with its failure. What it has made and changed by then stays. */
  readonly exec = async (script: ScriptNode[] | null): Promise<void> => {
    if (script?.length)
      await this.runner.start(() => this.runProgram(script))
  }

  /** Calls a function that the program has made or was given. */
  readonly execFn = async (fn: FnValue, args: ScriptValue[], isRead = true): Promise<ScriptValue> => {
    return await this.runner.start(() => this._fn(fn, args, isRead)) ?? NULL
  }

  readonly registerAbortHandler = (handler: () => void, needed?: ScriptValue): void => {
    if (this.abortHandlers.size >= mostAtOnce)
      throw new LumiScriptError('Too many timers and dialogs at once.')
    this.abortHandlers.set(handler, needed)
  }

  readonly unregisterAbortHandler = (handler: () => void): void => {
    this.abortHandlers.delete(handler)
  }

  /** Ends the script for good, and with it whatever its functions have begun. Nothing of it runs any more. */
  readonly abort = (): void => {
    this.runner.stop()
    const handlers = [...this.abortHandlers.keys()]
    this.abortHandlers.clear()
    handlers.forEach(handler => handler())
    this.end.abort()
  }

  readonly context: NativeContext = {
    call: this.execFn,
    evaluate: (fn, args, isRead) => this._fn(fn, args, isRead),
    registerAbortHandler: this.registerAbortHandler,
    unregisterAbortHandler: this.unregisterAbortHandler,
    abort: this.abort,
  }

  /** What a program says about itself, by name; what has no name stands under null. */
  static collectMetadata(script: ScriptNode[] | null): Map<string | null, any> | undefined {
    if (!script?.length)
      return
    return new Map(script.flatMap(node => node.type === 'meta' ? [[node.name, plainOf(node.value)]] : []))
  }

  private* runProgram(script: ScriptNode[]): Evaluation<void> {
    for (const node of script) {
      if (node.type === 'ns')
        yield* this.collectNsMember(node)
    }
    const val = yield* valueOf(this._run(script, this.scope, !!this.log.end))
    this.log.end?.({ val })
  }

  /** Its members see each other by their plain names, the rest of the program sees `Name:member`. */
  private* collectNsMember({ name, members }: ScriptNode<'ns'>): Evaluation<void> {
    const scope = this.scope.createChildScope()
    for (const member of members) {
      if (member.type === 'ns')
        continue
      if (member.type !== 'def')
        throw new Error(`invalid ns member type: ${(member as ScriptNode).type}`)
      const value = yield* valueOf(this._eval(member.expr, scope))
      scope.add(member.name, value)
      this.scope.add(`${name}:${member.name}`, value)
    }
  }

  /** Runs statements until one returns, and gives the value of the last. */
  _run(statements: ScriptNode[], scope: Scope, isRead = true): Result {
    this.log['block:enter']?.({ scope: scope.name })
    const last = statements.length - 1
    let value: ScriptValue = NULL
    for (let i = 0; i <= last && value.type !== 'return'; i++) {
      const result = this._eval(statements[i]!, scope, isRead && i === last)
      if (isWaiting(result))
        return this.runOn(statements, scope, isRead, i, result)
      value = result
    }
    return this.leave(scope, value)
  }

  /** Goes on where a statement has to wait. */
  private* runOn(statements: ScriptNode[], scope: Scope, isRead: boolean, i: number, evaluation: Evaluation): Evaluation {
    keep(scope)
    const last = statements.length - 1
    let value = yield* evaluation
    while (i < last && value.type !== 'return') {
      i++
      value = yield* valueOf(this._eval(statements[i]!, scope, isRead && i === last))
    }
    letGo()
    return this.leave(scope, value)
  }

  private leave(scope: Scope, value: ScriptValue): ScriptValue {
    this.log[value.type === 'return' ? 'block:return' : 'block:leave']?.({ scope: scope.name, val: unWrapRet(value) })
    return value
  }

  /** Calls a function. A result that nobody reads needn't be whole. */
  _fn(fn: FnValue, args: ScriptValue[], isRead = true): Result {
    if (this.runner.isPauseDue(args.some(isLarge)))
      return this.callAfterPause(fn, args, isRead)
    return 'native' in fn ? this.callNative(fn, args) : this.callOwn(fn, args, isRead)
  }

  private* callAfterPause(fn: FnValue, args: ScriptValue[], isRead: boolean): Evaluation {
    keep([fn, args])
    yield
    letGo()
    return yield* valueOf(this._fn(fn, args, isRead))
  }

  private callNative({ native }: NativeFunction, args: ScriptValue[]): Result {
    const result = native(args, this.context)
    return after(result instanceof Promise ? stepOf(result) : result, orNull, args)
  }

  private callOwn(fn: ScriptFunction, args: ScriptValue[], isRead: boolean): Result {
    const states = new Map(fn.args?.map((name, i) => [name, args[i] ?? NULL]))
    const result = this._run(fn.statements, fn.scope.createChildScope(states), isRead)
    return after(isWaiting(result) ? stepOf(result) : result, unWrapRet, args)
  }

  /** Gives a node's value. One that nobody reads needn't be whole. */
  _eval(node: ScriptNode, scope: Scope, isRead = true): Result {
    this.log.node?.({ node })
    if (++this.runner.steps > this.maxStep)
      throw new LumiScriptError('max step exceeded')
    this.runner.depth++
    const result = evaluate(node, scope, this, isRead)
    this.runner.depth--
    return result
  }
}

function orNull(value: ScriptValue | void): ScriptValue {
  return value ?? NULL
}

/** A function may take long to read it. */
function isLarge({ type }: ScriptValue): boolean {
  return type === 'str' || type === 'arr' || type === 'obj'
}

function plainOf(node: StaticNode): unknown {
  switch (node.type) {
    case 'null':
      return null
    case 'arr':
      return node.value.map(plainOf)
    case 'obj':
      return Object.fromEntries(Array.from(node.value, ([name, member]) => [name, plainOf(member)]))
    default:
      return node.value
  }
}
