/*
 * Tests how a Page's variables are evaluated and how its script works with them, on runtimes built
 * by runtimeOf. Single expressions come first, then variables that see each other, fail or stand
 * in texts, and at last scripts run through start, updatePageVar and callLumiScript. A changed
 * input or seed shows in `vars` only after an evaluation, so the tests call eval between the
 * change and the expectation.
 */
import type { PageVariable } from '@/core/api/records/page'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { call, fn, ref, runtimeOf } from './pageFixture'

const valueOf = (expression: PageVariable) => runtimeOf({ x: expression }).vars.get('x')

beforeEach(() => {
  // Only Date is faked, so timers run as usual. Months count from 0: this is noon on 7 March 2026,
  // local time.
  vi.useFakeTimers({ now: new Date(2026, 2, 7, 12), toFake: ['Date'] })
  // However busy this machine is, no script has to hand back the thread.
  vi.spyOn(performance, 'now').mockReturnValue(0)
})
afterEach(() => {
  vi.useRealTimers()
})

describe('a function', () => {
  // `add` joins as soon as one side is a text ('51'), while `subtract` makes numbers of both (4).
  // A position past the end gives null, not undefined. In the weighted list, 'apple' has no
  // weight, so the total is NaN, no entry is chosen and the first one's text is taken: '' since
  // its only word went as the weight.
  it.each<[PageVariable, unknown]>([
    [call('if', ref('LOGIN'), 1, 2), 2],
    [call('and', '', 5), ''],
    [call('or', 0, 'b'), 'b'],
    [call('not', ref('NULL')), true],
    [call('for', 3, fn(['i'], call('multiply', ref('i'), 2))), [2, 4, 6]],
    [call('for', -1, fn(['i'], ref('i'))), []],

    [call('add', '5', 1), '51'],
    [call('subtract', '5', 1), 4],
    [call('divide', 1, 0), Infinity],
    [call('mod', -7, 3), -1],
    [call('round', call('divide', 5, 2)), 3],
    [call('eq', 1, '1'), false],
    [call('gtEq', 2, 2), true],

    [call('strPick', 'abc', 4), null],
    [call('strReplace', 'abc', '', '-'), 'a-b-c'],
    [call('strReplace', 'Dear X, X', 'X', '$&'), 'Dear $&, $&'],
    [call('join', ['a', 'b'], ''), 'ab'],
    [call('stringToNumber', '0x1f'), 31],
    [call('stringToNumber', ' 12px'), 12],
    [call('numberToString', call('divide', 1, 10_000_000)), '1e-7'],
    [call('splitStrByLine', ''), ['']],
    [call('pick', ['a', 'b'], 2), 'b'],
    [call('pick', ['a', 'b'], 3), null],

    [call('DRPWPM', ['apple', 'pear 1']), ''],
    [call('DRPWPM', ['a b 2']), 'a b'],
    [call('seedRandom', 'abc', 100), true],
    [call('rannum', 3, 3), 3],
    [{ id: '', type: 'number', value: '3.9' }, 3],
  ])('%j gives %j', (expression, value) => {
    // A failed evaluation would leave `vars` empty and give undefined here, which toEqual tells
    // apart from null.
    expect(valueOf(expression)).toEqual(value)
  })

  it('gives the same random value until the seed changes, and to everybody for a day who has no account', () => {
    const expressions = { view: call('rannum', 1, 1_000_000), daily: call('dailyRannum', 1, 1_000_000), list: call('for', 3, fn([], call('rannum', 1, 1_000_000))) }
    const runtime = runtimeOf(expressions)
    // An evaluation fills a new Map, so this one keeps the first values for comparison.
    const first = runtime.vars
    // The three rounds run the same expression with the same id, so their seed and their number
    // are the same.
    expect(new Set(first.get('list') as number[]).size).toBe(1)
    runtime.eval()
    expect(runtime.vars.get('view')).toBe(first.get('view'))
    runtime.updateRandomSeed(0.25)
    runtime.eval()
    expect(runtime.vars.get('view')).not.toBe(first.get('view'))
    expect(runtime.vars.get('SEED')).toBe(0.25)
    // The seed for a day is made of the reader's id, the day and the expression's id; randomSeed
    // has no part in it.
    expect(runtimeOf(expressions, { randomSeed: 0.1 }).vars.get('daily')).toBe(first.get('daily'))
    expect(runtimeOf(expressions, { visitor: { id: 'amy' } as never }).vars.get('daily')).not.toBe(first.get('daily'))
  })
})

describe('the variables of a Page', () => {
  it('see those before them, and functions also later ones', () => {
    // The body of `double` runs only when `six` calls it, and by then `factor` has its value: 3 *
    // 2 = 6.
    const { vars } = runtimeOf({
      double: fn(['n'], call('multiply', ref('n'), ref('factor'))),
      factor: { id: '', type: 'number', value: 2 },
      six: { id: '', type: 'fn:double', args: [{ id: '', type: 'number', value: 3 }] },
      text: { id: '', type: 'text', value: '{ six } on {YMD}' },
    })
    expect(vars.get('text')).toBe('6 on 2026/3/7')
  })

  // The failures differ in kind: 'constructor' and 'toString' are looked up in Maps, which know no
  // inherited names; 'yes' has no slots to fill; the endless loop uses up its effort; and 'fn:bad'
  // asks for a name that isn't set while its own variable is being evaluated.
  it.each<[what: string, variable: PageVariable]>([
    ['a name that nobody has', ref('constructor')],
    ['a missing name within a text', { id: '', type: 'text', value: '{nothing}' }],
    ['a function that doesn\'t exist', call('toString', 1)],
    ['a call of what is no function', { id: '', type: 'fn:good', args: [] }],
    ['a loop without end', call('for', call('divide', 1, 0), fn(['i'], ref('i')))],
    ['a function that calls itself', { id: '', type: 'fn:bad', args: [] }],
    ['an empty weighted list', call('DRPWPM', ref('NULL'))],
  ])('keep what they were when one fails: %s', (_what, bad) => {
    const runtime = runtimeOf({ good: { id: '', type: 'text', value: 'yes' } }, { content: [{ type: 'textInput', name: 'typed' }] })
    ;(runtime.variables as PageVariable[]).push({ ...bad, name: 'bad' })
    runtime.updatePageVar('typed', 'new')
    runtime.eval()
    // The evaluation failed as a whole, so `typed` still shows its old empty text although its
    // block holds 'new'. `bad` never got a value.
    expect(runtime.interpolate('{good} {typed} {bad}')).toBe('yes  NULL')
  })

  it('fail before they take the memory: lists that hold each other twice, forty times', () => {
    // x0 is a list of two texts, and each later list holds the one before it twice. That is little
    // memory as long as they are shared, but x39 written out would have 2 to the power of 40
    // entries.
    const doubled = Object.fromEntries(Array.from({ length: 40 }, (_, i) =>
      [`x${i}`, call('for', 2, fn([], i ? ref(`x${i - 1}`) : call('pick', ['a'], 1)))]))
    const runtime = runtimeOf(doubled)
    expect(runtime.vars.get('x39')).toHaveLength(2)
    // One name that can't be written out leaves the whole text as it was, {x1} included.
    expect(runtime.interpolate('{x1} {x39}')).toBe('{x1} {x39}')
    // Within a variable the same failure ends the evaluation, and as it is the first one, there
    // are no older values to keep.
    expect(runtimeOf({ ...doubled, text: call('numberToString', ref('x39')) }).vars.size).toBe(0)
  })

  it('stand in texts by their names', () => {
    const runtime = runtimeOf({ list: call('splitStrByLine', 'a\nb'), price: { id: '', type: 'text', value: '$&' } })
    expect(runtime.interpolate('{list} {price} {LOGIN} { NOTES_COUNT } {NULL}{none} {} {a\nb}')).toBe('a,b $& false 0 NULLNULL {} {a\nb}')
    // A name reaches to the next closing brace.
    expect(runtime.interpolate('{}|{price}')).toBe('NULL')
    expect(runtime.interpolate(undefined)).toBeNull()
    // No brace is ever closed, so there is no name to replace. The length is just what Effort.join
    // still accepts.
    const braces = '{'.repeat(1_000_000)
    expect(runtime.interpolate(braces)).toBe(braces)
  })

  it('tell who reads, and where', () => {
    const visitor = { id: 'x', username: 'ben', name: '', notesCount: 7, isCat: true, token: 'secret' } as never
    expect(runtimeOf({}, { visitor, enableLumiScript: false }).interpolate('{NAME} {NOTES_COUNT} {IS_CAT} {LUMISCRIPT_DISABLED} {YMD} {URL}'))
      .toBe('ben 7 true true 2026/3/7 https://pruffo.example/@amy/pages/a%20page')
  })
})

describe('the script of a Page', () => {
  const content = [{ type: 'numberInput' as const, name: 'n', default: 2 }]

  it('shows its variables, and hears of what readers change before anybody sees it', async () => {
    const runtime = runtimeOf({ sum: { id: '', type: 'lumiScriptVar', value: 'sum' } }, { content, script: `
      $sum <- 1
      OvPages:updated(@(name value) { sum <- \`{name} {value}\` })
      @reset() { sum <- 0 }
    ` })
    // Until the script has run, its variable is null rather than a failure of the evaluation.
    expect(runtime.vars.get('sum')).toBeNull()
    await runtime.start()
    expect(runtime.vars.get('sum')).toBe(1)
    // Nothing is awaited between this and the expectation: the script's handler must have set
    // `sum` before updatePageVar returns.
    runtime.updatePageVar('n', 5)
    runtime.eval()
    expect(runtime.interpolate('{n}: {sum}')).toBe('5: n 5')
    await runtime.callLumiScript('reset')
    runtime.eval()
    expect(runtime.vars.get('sum')).toBe(0)
    await runtime.callLumiScript('nothing')
  })

  it('can\'t fill the memory with canvases', async () => {
    // `count` tells how many calls went through. It ends at 3: 'a', 'b' and 'a' once more pass,
    // and 'c' as the third different canvas is refused.
    const runtime = runtimeOf({}, { script: '$count <- 0 ~~ (#name, ["a" "b" "a" "c"]) { OvPages:get_canvas(name) count <- (count + 1) }' })
    for (const name of ['a', 'b', 'c'])
      runtime.registerCanvas(name, { width: 4096, height: 4096, getContext: () => ({}) } as unknown as HTMLCanvasElement)
    const failure = vi.spyOn(console, 'error').mockReturnValue()
    await runtime.start()
    expect(runtime.lumiscript!.scope.get('count')).toMatchObject({ value: 3 })
    expect(String(failure.mock.lastCall![1])).toContain('The program holds too much.')
  })

  it('does nothing once the Page is left, or where scripts are off', async () => {
    const left = runtimeOf({}, { script: '$x <- 1 @f() { x <- 2 }' })
    await left.start()
    // After this the script's functions no longer run, so `x` keeps its 1.
    left.end()
    left.callLumiScript('f')
    expect(left.lumiscript!.scope.get('x')).toMatchObject({ value: 1 })
    const off = runtimeOf({ x: { id: '', type: 'lumiScriptVar', value: 'x' } }, { script: '$x <- 1', enableLumiScript: false })
    await off.start()
    // Without an interpreter, start only evaluates, and a script's variable reads as null.
    expect(off.vars.get('x')).toBeNull()
  })
})
