/*
 * Runs programs from their source and checks what they give, how they fail, in what order they
 * wait, and how they end. `resultOf` gives the result or the error's message as text, so that
 * tables can pair a source with either. Tests that need to look into a running script make a
 * `LumiScript` themselves. Where the order of waiting work is checked, the clock may be held
 * still, so that no pause falls in between.
 */
import type { ScriptValue } from './values'
import { describe, expect, it, vi } from 'vitest'
import { LumiScript } from './LumiScript'
import { parse } from './parser/parse'
import { resultOf, WaitingScript } from './programFixture'
import { ARR, FN_NATIVE, NULL, NUM, STR } from './values'

// Browsers give every message a task of its own, Node only some.
vi.hoisted(() => {
  // Hoisted, so that it is in place before the imported modules load. A message arrives by
  // `setTimeout`, and so lets other timers have their turn first.
  globalThis.MessageChannel = class {
    port1: Partial<MessagePort> = {}
    port2 = { postMessage: () => setTimeout(() => this.port1.onmessage!.call(this.port1 as MessagePort, {} as MessageEvent)) }
  } as unknown as typeof MessageChannel
})

/** On a slow machine a script would pause where a test looks at what it has done. */
function withoutPauses(): void {
  vi.spyOn(performance, 'now').mockReturnValue(0)
}

describe('a program', () => {
  // In `~ (5 / 2) { 1 }` a count of 2.5 makes three turns. `~~` also visits what its body pushes
  // onto the list. `#b = a` shares one number, so `a +<- 1` shows in both; yet the literal in `f`
  // starts at 1 in each call, or the second would give 3.
  it.each([
    // Loops count from the number behind the first.
    ['~ (#i, 3) { i }', '[1, 2, 3]'],
    ['~ (#i = 1, 3) { i }', '[2, 3]'],
    ['~ (5 / 2) { 1 }', '[1, 1, 1]'],
    ['~ 0 { 1 }', '[]'],
    ['#l = [1] ~~ (#x, l) { ? (x < 3) { Arr:push(l (x + 1)) } x }', '[1, 2, 3]'],
    ['@f() { ~ 2 { << 1 } 5 } f()', '5'],

    // Values are shared, and numbers change in place.
    ['#a = 1 #b = a a +<- 1 [a b]', '[2, 2]'],
    ['@f() { #n = 1 n +<- 1 n } [f() f()]', '[2, 2]'],
    ['#n = 5 n -<- 2 n', '3'],
    ['#l = [1] #m = l m[2] <- 2 l', '[1, 2]'],
    ['#o = {a: {b: 1}} o.a.b <- 2 o.a.b', '2'],

    // Scopes
    ['$x <- 1 { x <- 2 #y = 3 } x', '2'],
    ['#x = 1 { #x = 2 } x', '1'],
    ['#x = 1 #x = 2', 'Variable \'x\' is alerady exists in scope \'<root>\''],
    ['@f() { << y } f()', 'No such variable \'y\' in scope \'<anonymous>\''],
    ['@count() { $n <- 0 @() { n <- (n + 1) n } } #c = count() c() c()', '2'],
    [':: A { #x = 1 @f() { (x + top) } } #top = 2 A:f()', '3'],
    [':: A { #x = top } #top = 2', 'No such variable \'top\' in scope \'<anonymous>\''],

    // Choices
    ['? no 1 .? yes 2 . 3', '2'],
    ['? 1 2', 'Expect boolean, but got num.'],
    ['#l = [] ? l { [] => 1 l => 2 * => 3 }', '2'],
    ['? 5 { 1 => 2 }', '(null)'],

    // What isn't there
    ['#o = {} o.a.b', '(null)'],
    ['#o = {} o.a.b <- 1', 'Expect object, but got null.'],
    ['#l = [1] [l[0] l[2] l[(3 / 2)]]', '[(null), (null), (null)]'],
    ['#l = [1] l[3] <- 1', 'There is no position 3 in the list.'],
    ['@f(a b) { b } f(1)', '(null)'],

    ['`{(1 / 2)} {yes} {[1]}{"x"}`', '"0.5  x"'],
    ['["a" yes _ {} @() {}]', '["a", yes, (null), obj<...>, fn<...>]'],
    // No name is special.
    ['{ #constructor = 1 #__proto__ = 2 (constructor + __proto__) }', '3'],
    ['toString', 'No such variable \'toString\' in scope \'<root>\''],
    ['#o = {} [o.constructor o.__proto__]', '[(null), (null)]'],
  ])('%s gives %s', async (source, result) => {
    expect(await resultOf(source)).toBe(result)
    expect(await resultOf(source, {}, {}, WaitingScript)).toBe(result)
  })

  it('reads what is called before its arguments', async () => {
    const out = vi.fn()
    expect(await resultOf('nothing(print(1))', {}, { out })).toContain('No such variable')
    expect(out).not.toHaveBeenCalled()
  })

  it('starts all arguments, and waits for them together', async () => {
    withoutPauses()
    const out: ScriptValue[] = []
    const waits: (() => void)[] = []
    const wait = FN_NATIVE(([value]) => new Promise(resolve => waits.push(() => resolve(value))))
    const result = resultOf('@f(x) { #y = wait(x) print(y) y } [f(1) f(2) print(3)]', { wait }, { out: value => out.push(value) })
    // `exec` has come this far without giving way: both calls of `f` wait, and `print(3)` has run
    // although it stands behind them.
    expect(out).toEqual([NUM(3)])
    // The second call is let go first, so 2 is printed before 1. The list still has its values in
    // the order of its elements, with null for `print(3)`.
    waits[1]!()
    await Promise.resolve()
    waits[0]!()
    expect(await result).toBe('[1, 2, (null)]')
    expect(out).toEqual([NUM(3), NUM(2), NUM(1)])
  })

  it('tells of changes of its global variables', async () => {
    const script = new LumiScript({})
    const updates: [string, ScriptValue][] = []
    script.scope.opts.onUpdated = (name, value) => updates.push([name, value])
    await script.exec(parse('#x = "a" @f() { #x = 1 x <- 2 } f() { x <- "b" } #l = [] l[1] <- 1 :: A { #y = "c" }'))
    // The namespace comes first though it stands last in the source. The local `x` of `f` isn't
    // told of, nor is `l[1] <- 1`, which changes the list but not the variable. A name stands
    // alone where its value is no text.
    expect(updates.map(([name, value]) => 'value' in value && typeof value.value === 'string' ? name + value.value : name)).toEqual(['A:yc', 'xa', 'f', 'xb', 'l'])
  })

  it('ends after so many steps, if there are so many', async () => {
    expect(await resultOf('~ 10 { 1 }', {}, { maxStep: 10 })).toBe('max step exceeded')
  })

  it('says what it is', () => {
    // Metadata without a name has the key `null`, where `readPlugin` looks for it. `bar` is left
    // out, as it stands within a block.
    const metadata = LumiScript.collectMetadata(parse('### { name: "x"; list: [1, yes, _] } ### foo 1 { ### bar 2 }'))
    expect(metadata).toEqual(new Map<string | null, unknown>([[null, { name: 'x', list: [1, true, null] }], ['foo', 1]]))
    expect(LumiScript.collectMetadata(null)).toBeUndefined()
  })
})

describe('without an end', () => {
  // `[l l]` holds one list twice, so 40 turns make only 40 small lists, but written out they would
  // have 2^40 numbers. Likewise 10,000 elements share one text of 10,000 characters, which as JSON
  // would take 100 million. So the limits have to hold while the JSON is made, too.
  it.each([
    ['@f() { f() } f()', 'Too many functions have called each other.'],
    ['@f(x) { Arr:map([1] f) } f(1)', 'Too many functions have called each other.'],
    ['$t <- "ab" ~ 40 { t <- `{t}{t}` }', 'The text is too long.'],
    ['$l <- [1] ~ 40 { l <- Arr:concat(l l) }', 'The list is too long.'],
    ['$l <- [1] ~ 40 { l <- [l l] } Json:stringify(l)', 'The list is too long.'],
    ['#t = Arr:join(~ 1000 "0123456789") #l = ~ 10000 t Json:stringify(l)', 'The text is too long.'],
    ['#l = [1] l[1] <- l Json:stringify(l)', 'The value is nested too deeply.'],
    ['#l = [1] l[1] <- l l', 'The value is nested too deeply.'],
    ['~ 2000 { Async:interval(100000 @() {}) }', 'Too many timers and dialogs at once.'],
  ])('%s fails', async (source, message) => {
    expect(await resultOf(source)).toBe(message)
  })

  // Each row holds on to its values in another way. In `[~ 1000000 1 f()]` no variable leads to
  // the finished list while `f()` runs; it is found because waiting evaluations hand what they
  // need to `keep`.
  it.each([
    ['lists within a list', '#all = [] ~ 1000 { Arr:push(all ~ 100000 1) }'],
    ['texts', '#text = Arr:join(~ 100000 "0123456789") ~ (#i, 1000) { Str:upper(`{text}{i}`) }'],
    ['objects that lead to each other', '$last <- _ ~ 1000000000 { last <- {before: last} }'],
    ['functions that remember each other', '$last <- _ ~ 1000000000 { #before = last last <- @() { before } }'],
    ['arguments that wait', '@f(list) { f(~ 1000000 1) } f(_)'],
    ['elements that wait', '@f() { [~ 1000000 1 f()] } f()'],
    ['what timers remember', '~ 900 { #list = ~ 1000000 1 Async:timeout(1000000 @() { list }) }'],
    ['calls that wait for the server', 'Arr:map(~ 1000000 1 @() { ask() })'],
  ])('%s can\'t fill the memory', async (_, source) => {
    expect(await resultOf(source, { ask: FN_NATIVE(async () => {}) })).toBe('The program holds too much.')
  })

  it('may make as much as it likes', async () => {
    // What counts is what is held, not what was made. The 1000 holders share one text of a million
    // characters. The loop makes 1000 more such texts, but `recent` is cut back to ten, and each
    // `#list` is gone after its turn.
    expect(await resultOf(`
      #text = Arr:join(~ 100000 "0123456789")
      #holders = ~ 1000 { {text: text} }
      #recent = []
      ~ (#i, 1000) { Arr:push(recent \`{text}{i}\`) ? (Arr:len(recent) > 10) { Arr:shift(recent) } }
      ~ 50 { #list = ~ 50000 1 }
      Arr:len(recent)`)).toBe('10')
  })

  // The loop stands last in `f`, so its list would be the value of the call. Here something
  // follows the call, or the block around it, and a list of 1,000,001 elements must not come
  // about.
  it.each(['@f() { ~ 1000001 {} } f() 1', '@f() { ~ 1000001 {} } { f() } 1'])('%s keeps no values that nobody reads', async (source) => {
    expect(await resultOf(source)).toBe('1')
  })

  it('lets functions call each other thousands of times', async () => {
    expect(await resultOf('@f(n) { ? (n = 0) 0 . (1 + f((n - 1))) } f(4000)')).toBe('4000')
  })

  it.each(['~ 1000000000000 {} 1', '~ 1000000000000 { Core:type(1) } 1', '~ 1000000000000 { Arr:map(big Core:type) } 1'])('%s leaves the page its turns, until it is aborted', async (source) => {
    const script = new LumiScript({ big: ARR(Array.from({ length: 10_000 }, () => NULL)) })
    const run = script.exec(parse(source))
    // These timers fire only if the script gives the thread away; a loop without pauses would hang
    // the test here.
    for (let i = 0; i < 3; i++)
      await new Promise(resolve => setTimeout(resolve))
    script.abort()
    await run
    // A call after the abort still settles, with null, so nobody waits for it in vain.
    expect(await script.execFn(script.scope.get('print') as any, [STR('x')])).toBe(NULL)
  })

  it('runs nothing else of a script while it pauses', async () => {
    const out: string[] = []
    const busy = '~ 30000 { Core:type(1) }'
    const program = `
      Async:timeout(0 @() { print("timer") })
      Arr:map([1 2] @(i) { print("begin") ${busy} print("end") })
      [{ ${busy} print("first") } print("second")]
      print("last")`
    await resultOf(program, {}, { out: value => out.push((value as any).value) })
    expect(out.filter(text => text !== 'timer')).toEqual(['begin', 'end', 'begin', 'end', 'first', 'second', 'last'])
    // The timer is due at once, but may print only after all the rest. A pause is for the page,
    // not for other work of the same script.
    expect(out.slice(0, -1)).not.toContain('timer')
  })
})

describe('abort', () => {
  it('ends what waits, with its timers, for good', async () => {
    withoutPauses()
    // The messages of the channel above go by `setTimeout`, so they stand still as well: a pause
    // would last until the clock is moved, hence `withoutPauses`.
    vi.useFakeTimers({ toFake: ['setTimeout', 'setInterval', 'clearTimeout', 'clearInterval'] })
    const out = vi.fn()
    const never = FN_NATIVE(() => new Promise(() => {}))
    const script = new LumiScript({ never }, { out })
    const run = script.exec(parse('Async:interval(10 @() { print(1) }) Async:timeout(30 @() { print(2) }) never() print(3)'))
    // After 15 ms the interval has fired once, at 10, and the timeout is still to come at 30. The
    // 100 ms after the abort would bring both.
    vi.advanceTimersByTime(15)
    expect(out).toHaveBeenCalledTimes(1)
    script.abort()
    await run
    vi.advanceTimersByTime(100)
    expect(out).toHaveBeenCalledTimes(1)
    vi.useRealTimers()
  })
})
