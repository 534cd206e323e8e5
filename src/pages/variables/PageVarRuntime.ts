/*
 * Computes the values of a Page's variables and keeps them for drawing. An evaluation begins with
 * the environment's values, lays those of the input blocks over them and works through the
 * author's variables in order; only when all succeed does its Map replace the one on show. Whoever
 * changes an input with updatePageVar must call eval to show it, while changes by the script lead
 * to an evaluation in the next frame. The script runs with start and is stopped by end.
 */
import type { PageInputVar } from './collectPageVars'
import type { PageFunctionValue } from './createPageFunctions'
import type { SignedInAccount } from '@/core/account/account'
import type { PageDocument, PageFunctionBody, PageVariable } from '@/core/api/records/page'
import type { LumiScript } from '@/scripting/language/LumiScript'
import type { FnValue } from '@/scripting/language/values'
import { shallowRef } from 'vue'
import { formatAcct } from '@/core/text/acct'
import { asText } from '@/core/text/asText'
import { i18n } from '@/locales/i18n'
import { createInterpreter } from '@/scripting/createInterpreter'
import { parse } from '@/scripting/language/parser/parse'
import { jsToVal, valToJs } from '@/scripting/language/plainData'
import { valToString } from '@/scripting/language/textForms'
import { assertFunction, STR } from '@/scripting/language/values'
import { collectPageVars } from './collectPageVars'
import { createPageFunctions } from './createPageFunctions'
import { createPageScriptNatives } from './createPageScriptNatives'
import { Effort } from './Effort'
import { createEnvVars } from './environment'
import { PageVarError } from './PageVarError'
import { PageVarScope } from './PageVarScope'
import { replaceReferences } from './replaceReferences'

export interface PageVarOptions {
  /** from 0 to 1: what random values begin with */
  randomSeed: number
  /** who reads */
  visitor: SignedInAccount | null
  /** the instance's address */
  url: string
  enableLumiScript: boolean
  /** false: in a window above another page */
  isOfPage?: boolean
}

/** In letters, for all texts of the Page together: drawing the markup of a megabyte would stop the window for seconds. */
const mostMarkup = { atFirst: 200_000, afterChange: 20_000 }

/** The variables of one Page while somebody reads it, and its script. */
export class PageVarRuntime {
  /**
   * The Page's own array, not a copy: the next evaluation sees what is changed in it.
   */
  readonly variables: readonly PageVariable[]
  readonly pageVars: PageInputVar[]
  readonly envVars: Map<string, unknown>
  /** whose words stand in its dialogs */
  readonly asker: string
  readonly canvases = new Map<string, HTMLCanvasElement>()
  readonly lumiscript?: LumiScript
  /** The page's script wants to hear of what readers change. */
  pageVarUpdatedCallback?: FnValue
  private readonly values = shallowRef<ReadonlyMap<string, unknown>>(new Map())
  /**
   * Lags behind `values`: it catches up once no evaluation has succeeded for 200 ms.
   */
  private readonly lateValues = shallowRef(this.values.value)
  private catchUpTimer: ReturnType<typeof setTimeout> | undefined
  /** what the script's variables hold, for one evaluation */
  private scriptValues = new Map<string, unknown>()
  private isEvalDue = false
  /**
   * What is left of mostMarkup until the next refill. takeMarkup draws on it.
   */
  private markupLeft: number

  constructor(readonly page: PageDocument, readonly opts: PageVarOptions) {
    this.asker = i18n.t('scriptOfPage', { author: `@${formatAcct(page.user)}`, title: page.title || page.name })
    this.variables = page.variables
    this.pageVars = collectPageVars(page.content)
    this.envVars = createEnvVars(page, opts)
    if (opts.enableLumiScript) {
      // The natives get this runtime while `lumiscript` is still unset, so they can reach the
      // interpreter only later, when they are called.
      this.lumiscript = createInterpreter({
        asker: this.asker,
        storageKey: `pages:${page.id}`,
        globals: createPageScriptNatives(this),
        isOfPage: opts.isOfPage,
        out: value => console.log(valToString(value, true)),
      })
      this.lumiscript.scope.opts.onUpdated = this.evalSoon
    }
    // Doesn't throw if a variable fails; `vars` is then an empty Map.
    this.eval()
    // Set at once, so that the first drawing has values in both places without waiting for the
    // timer.
    this.lateValues.value = this.vars
    // Has to come after eval, which sets the smaller allowance.
    this.markupLeft = mostMarkup.atFirst
  }

  /** The result of the last evaluation that succeeded. What reads it while drawing follows it. */
  get vars(): ReadonlyMap<string, unknown> {
    return this.values.value
  }

  /** The same for what nobody sees: it waits for a pause, so that no letter waits for hundreds of texts. */
  get lateVars(): ReadonlyMap<string, unknown> {
    return this.lateValues.value
  }

  /**
   * Replaces the shown values all at once or not at all. After a failure the timer and the
   * allowance for markup stay as they were, too.
   */
  readonly eval = (): void => {
    try {
      this.values.value = this.evaluateVars()
    }
    catch {
      // An author's mistake: readers keep what they see.
      return
    }
    this.markupLeft = mostMarkup.afterChange
    // Each success begins the wait anew, so quick typing keeps pushing the late values back.
    clearTimeout(this.catchUpTimer)
    this.catchUpTimer = setTimeout(() => {
      // The late values have texts of their own to redraw, which get a fresh allowance.
      this.markupLeft = mostMarkup.afterChange
      this.lateValues.value = this.vars
    }, 200)
  }

  /** A script may change its variables a thousand times before anybody sees the first. */
  private readonly evalSoon = (): void => {
    if (this.isEvalDue)
      return
    this.isEvalDue = true
    requestAnimationFrame(() => {
      this.isEvalDue = false
      // The Page may have been left between the request and the frame.
      if (!this.lumiscript?.stop)
        this.eval()
    })
  }

  /** Runs the page's script, once all canvases are there. */
  readonly start = async (): Promise<void> => {
    if (this.lumiscript && this.page.script) {
      try {
        // Parsing stands within the try as well, so a syntax error is logged like any other
        // failure. Either way the evaluation below is skipped.
        await this.lumiscript.exec(parse(this.page.script))
      }
      catch (error) {
        console.error('The script of the Page has failed:', error)
        return
      }
    }
    // Variables that show the script's were null until now, as nothing had defined them.
    this.eval()
  }

  readonly end = (): void => this.lumiscript?.abort()

  /**
   * The default reads `vars` at the time of the call, so a drawing that uses it follows each
   * evaluation; passing lateVars makes it wait. Each text has its own Effort, and if that runs
   * out, the text comes back with its braces.
   */
  readonly interpolate = (text: string | null | undefined, vars = this.vars): string | null => {
    if (text == null)
      return null
    try {
      return withValues(text, name => vars.get(name), new Effort())
    }
    catch {
      return text
    }
  }

  /**
   * Unlike interpolate, this spends the effort of the running evaluation and lets errors through,
   * so an unknown name in a text variable fails the whole evaluation.
   */
  readonly _interpolateScope = (text: string, { getState, effort }: PageVarScope): string =>
    withValues(text, getState, effort)

  /** Whether a text that has changed may be drawn with its markup. */
  readonly takeMarkup = (length: number): boolean => {
    // A refused text takes nothing: with 20,000 left, one of 15,000 passes, one of 6,000 doesn't,
    // and one of 5,000 still does.
    if (length > this.markupLeft)
      return false
    this.markupLeft -= length
    return true
  }

  readonly callLumiScript = async (name: string): Promise<void> => {
    try {
      const fn = this.lumiscript?.scope.get(name)
      if (fn) {
        // A name that holds something other than a function ends in the warning below.
        assertFunction(fn)
        await this.lumiscript!.execFn(fn, [], false)
      }
    }
    catch (error) {
      console.warn(`The Page's script could not run "${name}":`, error)
    }
  }

  readonly registerCanvas = (name: string, canvas: HTMLCanvasElement): void => {
    this.canvases.set(name, canvas)
  }

  /**
   * Stores the value and tells the script, but doesn't evaluate. A name without an input block
   * throws.
   */
  readonly updatePageVar = (name: string, value: unknown): void => {
    const pageVar = this.pageVars.find(pageVar => pageVar.name === name)
    if (!pageVar)
      throw new PageVarError(`No such page var '${name}'`)
    pageVar.value = value
    if (this.pageVarUpdatedCallback) {
      // Not awaited: a handler that takes long holds up nobody, and its failure is only a warning.
      this.lumiscript?.execFn(this.pageVarUpdatedCallback, [STR(name), jsToVal(value)], false)
        .catch(error => console.warn('The Page\'s script did not take a change:', error))
    }
  }

  /**
   * The random functions read the seed from the options, and expressions read it as SEED, so both
   * must change together. Values follow with the next evaluation.
   */
  readonly updateRandomSeed = (seed: number): void => {
    this.opts.randomSeed = seed
    this.envVars.set('SEED', seed)
  }

  readonly evaluateVars = (): Map<string, unknown> => {
    this.scriptValues = new Map()
    // Later entries replace earlier ones of the same name: an input block hides an environment
    // value, and an author's variable hides both.
    const values = new Map(this.envVars)
    for (const { name, value } of this.pageVars)
      values.set(name, value)
    // One for all variables together, so that many cheap ones can't add up to an endless
    // evaluation.
    const effort = new Effort()
    for (const variable of this.variables) {
      try {
        // The scope holds `values` itself, not a copy. That is why a function called later finds
        // variables that were set after it.
        values.set(variable.name!, this.evaluate(variable, new PageVarScope([values], undefined, effort)))
      }
      catch (error) {
        // Errors of other kinds, such as a TypeError from a function's arguments, become a
        // PageVarError here and gain the variable's name.
        const { message, info } = error as PageVarError
        throw new PageVarError(message, { ...info, variable: variable.name })
      }
    }
    return values
  }

  readonly evaluate = (expression: PageVariable, scope: PageVarScope): unknown => {
    const { type, value, args } = expression
    switch (type) {
      case null:
        return null
      case 'number':
        // Cuts off decimals: '3.9' gives 3. A text without a leading number gives NaN.
        return Number.parseInt(asText(value), 10)
      case 'text':
      case 'multiLineText':
        return this._interpolateScope(asText(value), scope)
      case 'textList':
        // References are replaced before the split, so a value with line breaks in it becomes
        // several entries.
        return this._interpolateScope(asText(value), scope).trim().split('\n')
      case 'ref':
        return scope.getState(asText(value))
      case 'lumiScriptVar':
        return this.scriptValue(asText(value))
      case 'fn':
        return this.makeFunction(expression, scope)
    }
    if (type.startsWith('fn:')) {
      // 'fn:double' looks up `double`. If that name holds no function, `slots` is missing and the
      // next line throws.
      const { slots, exec } = scope.getState(type.slice('fn:'.length)) as PageFunctionValue
      // Arguments are evaluated in the caller's scope and go to the slots by position. With slots
      // a and b and the single argument 3, a is 3 and b is null.
      return exec(new Map(slots.map((name, i) => [name, args?.[i] ? this.evaluate(args[i], scope) : null])))
    }
    return args ? this.call(expression, args, scope) : null
  }

  private call(expression: PageVariable, args: PageVariable[], scope: PageVarScope): unknown {
    // Made anew for each call, because the expression's id is part of the seed of its random
    // numbers.
    const call = createPageFunctions(expression, scope, this.opts.randomSeed, this.opts.visitor).get(expression.type!)
    if (!call)
      throw new PageVarError(`No such function '${expression.type}'`)
    // All arguments are evaluated before the call, even for `if`: a failure in the branch that
    // isn't chosen fails the evaluation too.
    const values = args.map(arg => this.evaluate(arg, scope))
    // Texts and lists cost by their length: a text of 5,000 letters takes 1 + 5,000 / 100 = 51 of
    // the effort.
    scope.effort.spend(values.reduce<number>((sum, value) => sum + (typeof value === 'string' || Array.isArray(value) ? value.length : 0), 0))
    // getState takes undefined for a missing name, so a pick past the end of a list has to become
    // null.
    return call(...values) ?? null
  }

  private makeFunction({ id, value }: PageVariable, scope: PageVarScope): PageFunctionValue {
    const { slots, expression } = value as PageFunctionBody
    return {
      slots: slots.map(({ name }) => name),
      exec: (values) => {
        // A body that only reads a name spends nothing by itself. Without this, a loop with
        // Infinity rounds would never end.
        scope.effort.spend()
        // The slots' values lie in front of the scope in which the function was written, not the
        // one from which it is called.
        return this.evaluate(expression, scope.createChildScope(values, id))
      },
    }
  }

  /** Writing out a long list takes time, and a Page may ask for it again and again. */
  private scriptValue(name: string): unknown {
    // Asks with `has`, so that a null is remembered as well.
    if (!this.scriptValues.has(name)) {
      // A name that the script hasn't defined gives null and doesn't fail the evaluation.
      const value = this.lumiscript?.scope.layerdStates[0]!.get(name)
      this.scriptValues.set(name, value ? valToJs(value) ?? null : null)
    }
    return this.scriptValues.get(name)
  }
}

function withValues(text: string, valueOf: (name: string) => unknown, effort: Effort): string {
  return effort.join(replaceReferences(text, (name) => {
    const value = valueOf(name)
    // Only null and undefined become NULL: false, 0 and an empty text are written as they are.
    return value == null ? 'NULL' : effort.textOf(value)
  }))
}
