/*
 * Checks the parser through tables of short programs: what they become, which ones are refused,
 * where an error is reported and how long hostile nesting takes. Each accepted program also goes
 * through `serialize`, JSON and `deserialize`, so a new kind of node needs support there before
 * its row can pass.
 */
import { describe, expect, it } from 'vitest'
import { deserialize, serialize } from '../serialize'
import { parse } from './parse'
import { SyntaxError } from './SyntaxError'

/**
 * Builds the node that the parser gives for a number, to keep the rows below short.
 */
const num = (value: number) => ({ type: 'num', value })
const name = (name: string) => ({ type: 'var', name })

describe('parse', () => {
  it.each([
    // Blanks and signs
    ['[5 - 1]', [{ type: 'arr', value: [num(5), { type: 'bool', value: false }, num(1)] }]],
    ['[01,2]', [{ type: 'arr', value: [num(0), num(1), num(2)] }]],
    ['-5', [num(-5)]],
    ['- 5', [{ type: 'bool', value: false }, num(5)]],
    ['+', [{ type: 'bool', value: true }]],
    ['x <-1', [{ type: 'assign', name: 'x', expr: num(1) }]],
    ['(x <-1)', [{ type: 'call', name: 'Core:lt', args: [name('x'), num(-1)] }]],
    ['#x=1 $y <- 2', [{ type: 'def', name: 'x', expr: num(1), mut: false }, { type: 'def', name: 'y', expr: num(2), mut: true }]],
    ['yes2 <- 1', [{ type: 'assign', name: 'yes2', expr: num(1) }]],

    // Calls and members
    ['f(1, 2)', [{ type: 'call', name: 'f', args: [num(1), num(2)] }]],
    ['x.y.z(1 2)', [{ type: 'propCall', obj: 'x', path: ['y', 'z'], args: [num(1), num(2)] }]],
    ['A:b.c <- 1', [{ type: 'propAssign', obj: 'A:b', path: ['c'], expr: num(1) }]],
    ['l[1] <- 2', [{ type: 'indexAssign', arr: 'l', i: num(1), expr: num(2) }]],
    ['@f() {}', [{ type: 'def', name: 'f', expr: { type: 'fn', args: null, children: [] } }]],
    ['@(a, b) { a }', [{ type: 'fn', args: ['a', 'b'], children: [name('a')] }]],
    [':: Foo {}', [{ type: 'ns', name: 'Foo', members: [] }]],

    // Choices and loops
    ['? yes 1 . 2', [{ type: 'if', cond: { type: 'bool', value: true }, then: num(1), elseif: [], else: num(2) }]],
    ['? a 1 ..? b 2 ... 3', [{ type: 'if', cond: name('a'), then: num(1), elseif: [{ cond: name('b'), then: num(2) }], else: num(3) }]],
    ['?x { 1 => 2 * => 3 }', [{ type: 'match', about: name('x'), qs: [{ q: num(1), a: num(2) }], default: num(3) }]],
    ['~ (#i, 3) x', [{ type: 'for', var: 'i', from: num(0), to: num(3), for: name('x') }]],
    ['~ #i = 1 3 x', [{ type: 'for', var: 'i', from: num(1), to: num(3), for: name('x') }]],
    ['~ 3 x', [{ type: 'for', times: num(3), for: name('x') }]],
    ['~~ (#i, l) x', [{ type: 'forOf', var: 'i', items: name('l'), for: name('x') }]],

    // Texts
    ['"a \\" // b"', [{ type: 'str', value: 'a " // b' }]],
    ['`a {x} b`', [{ type: 'tmpl', tmpl: ['a ', name('x'), ' b'] }]],
    ['`\\{x\\}`', [{ type: 'tmpl', tmpl: ['{x}'] }]],
    ['`{\nx}`', [{ type: 'tmpl', tmpl: ['{\nx}'] }]],
    ['`{"//`"}`', [{ type: 'tmpl', tmpl: [{ type: 'str', value: '//`' }] }]],
    ['``', [{ type: 'tmpl', tmpl: [] }]],

    // What isn't run
    ['1 // one\n2', [num(1), num(2)]],
    [' // nothing\n', null],
    ['### { a: 1; a: 2 }', [{ type: 'meta', name: null, value: { type: 'obj', value: new Map([['a', num(2)]]) } }]],
    ['### foo 1', [{ type: 'meta', name: 'foo', value: num(1) }]],
  ])('reads %j', (source, nodes) => {
    expect(parse(source)).toEqual(nodes)
    // Plugins keep programs in this form.
    expect(deserialize(JSON.parse(JSON.stringify(serialize(parse(source) ?? []))))).toMatchObject(nodes ?? [])
  })

  // Most of these fail over one blank or bracket. `01` is 0 followed by 1 with nothing between
  // them, and in `"a\"` the backslash takes away the closing quote, so the text never ends.
  it.each(['f(1,2)', '{a:1}', '01', '(1 + 2 + 3)', '~ (#i = 1 , 3) x', '? yes { 1 }. { 2 }', 'f(a)(b)', 'yes <- 1', '"a\\"', '{ } }', '### x'])('refuses %j', (source) => {
    // This is the parser's own class, which hides the global one of the same name here.
    expect(() => parse(source)).toThrow(SyntaxError)
  })

  it('tells where the text is wrong', () => {
    const read = () => parse('#a = 1 // one\n  #b = ]')
    expect(read).toThrow(expect.objectContaining({ found: ']', location: { start: { offset: 15, line: 2, column: 8 }, end: { offset: 16, line: 2, column: 9 } } }))
  })

  // Guards both the depth and the time. An exhausted stack would throw a `RangeError` and fail the
  // test, and trying the same place again for each enclosing rule, or looking for a missing
  // closing quote from every later one, would take far too long.
  it.each(['[', '{a: ', '(1 + ', 'f(', '`{', '"\\', '\\`', '`{"', '`{a ', '? ', '@f() {', 'a[', ':: A { ', '### ['])('reads 100,000 times %j in no time', (opening) => {
    expect(() => parse(opening.repeat(100_000))).toThrow(SyntaxError)
  })
})
