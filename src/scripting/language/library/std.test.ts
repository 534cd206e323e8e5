/*
 * Runs small programs against the standard library and compares what comes out as text. The table
 * pairs a program with its printed result or error message, and runs it under two kinds of script,
 * which must agree. The clock and the interval timer have tests of their own, because they need
 * faked time.
 */
import { expect, it, vi } from 'vitest'
import { resultOf, WaitingScript } from '../programFixture'

/**
 * One character to a reader, but 11 code units in JavaScript: four emoji of two units each and
 * three joiners. Functions that counted units would give other lengths and positions than the rows
 * expect.
 */
const family = '👩‍👩‍👧‍👦'

// Failures stand in the same column as results. Some rows pin down JavaScript's own behaviour,
// such as -2.5 rounding up to -2. The row that adds 1 to Math:PI shows that both names hold the
// same record; the one after it expects 3, where a change carried over into the next program would
// give 4.
it.each([
  ['[(1 / 0) (5 % 0) (-7 % 3) ((1 / 3) = (1 / 3))]', '[Infinity, NaN, -1, yes]'],
  ['(0 / 0)', 'Invalid operation.'],
  ['Math:sqrt(-1)', 'Invalid operation.'],
  ['[Math:round((-5 / 2)) Math:round((5 / 2)) Math:floor((-5 / 2)) Math:max(1 2)]', '[-2, 3, -3, 2]'],
  ['[(7 - 2) (7 * 2) (7 / 2) Math:abs(-2) Math:cos(0) Math:sin(0) Math:min(1 2)]', '[5, 14, 3.5, 2, 1, 0, 1]'],
  ['#nan = (0 % 0) [(2 > 2) (2 >= 2) (2 < 2) (2 <= 2) (1 < nan) (1 >= nan) Math:max(1 nan)]', '[no, yes, no, yes, no, no, NaN]'],
  ['#r = Math:rnd("a" 1) [Math:rnd(3 3) (r >= 0) (r < 1)]', '[3, yes, yes]'],
  ['(1 + "2")', 'Expect number, but got str.'],
  ['Core:add(1)', 'Expect number, but got null.'],
  ['(yes | 1)', 'Expect boolean, but got num.'],
  ['[(yes & no) (yes | no) Core:not(no) (1 != "1") (1 = yes) (_ = _)]', '[no, yes, yes, yes, no, yes]'],
  ['[Core:to_str("a") Core:to_str((1 / 2)) Core:to_str(yes)]', '["a", "0.5", "?"]'],
  ['[Core:v Core:lumi Str:len(Str:lf) Str:len(Util:uuid())]', '["0.11.1", "kawaii", 1, 36]'],
  ['[Core:type(_) Core:type([]) Core:type(print)]', '["null", "arr", "fn"]'],
  ['[Num:to_hex(-255) Num:from_hex(" 0xFFz") Num:from_hex("z")]', '["-ff", 255, NaN]'],
  ['#a = Math:gen_rng("x") #b = Math:gen_rng("x") [(a() = b()) (a(1 6) = b(1 6)) Math:gen_rng([])]', '[yes, yes, (null)]'],
  ['#p = Math:PI p +<- 1 #q = Math:PI (p = q)', 'yes'],
  ['Math:floor(Math:PI)', '3'],

  ['[Str:to_num("12ab") Str:to_num("3.9") Str:to_num("x") Str:to_num(_)]', '[12, 3, (null), (null)]'],
  [`[Str:len("${family}") Str:len("ab") Str:len(1) Str:pick("a${family}b" 2) Str:pick("ab" 3) Str:pick("ab" 0)]`, `[1, 2, 0, "${family}", (null), (null)]`],
  [`[Str:slice("abcde" 2 4) Str:slice("abcde" 0 3) Str:slice("abc" 2 0) Str:slice("a${family}bc" 2 4)]`, `["bc", "ab", "", "${family}b"]`],
  [`[Str:split("a,b" ",") Str:split("a${family}") Str:split("ab" "")]`, `[["a", "b"], ["a", "${family}"], ["a", "b"]]`],
  ['[Str:replace("a.a" "a" "$&") Str:replace("abc" "" "-") Str:replace("a" "b" "c")]', '["$&.$&", "a-b-c", "a"]'],
  [`[Str:index_of("abc" "c") Str:index_of("abc" "x") Str:index_of("abc" "") Str:index_of("${family}b" "b")]`, '[3, 0, 1, 2]'],
  ['[Str:trim(" a ") Str:upper("aß") Str:lower("A") Str:incl("abc" "")]', '["a", "ASS", "a", yes]'],

  ['[Arr:len([1 2]) Arr:len("ab")]', '[2, 0]'],
  ['#l = [1 2 3] [Arr:slice(l 1 3) Arr:slice(l 0 2) Arr:slice(l 0 9)]', '[[1, 2], [], [3]]'],
  ['[Arr:incl([1 "1"] "1") Arr:incl([1 "1"] yes) Arr:incl([_] _) Arr:incl([0] (0 % 0)) Arr:incl([(0 % 0)] (0 % 0))]', '[yes, no, yes, no, yes]'],
  ['#o = {} [Arr:incl([o] o) Arr:incl([1 "a"] no)]', '[no, no]'],
  ['Arr:join(["a" 1 "b"] "-")', '"a--b"'],
  ['#l = [1] Arr:push(l 2) Arr:unshift(l 0) #c = Arr:copy(l) Arr:reverse(l) [Arr:pop(l) Arr:shift(l) l c Arr:pop([])]', '[0, 2, [1], [0, 1, 2], (null)]'],
  ['Arr:map(["a" "b"] @(x i) { `{x}{i}` })', '["a1", "b2"]'],
  ['Arr:map([1 _] Core:type)', '["num", "null"]'],
  ['[Arr:filter([1 2 3] @(x) { (x > 1) }) Arr:find([1 2 3] @(x) { (x > 1) }) Arr:find([] @(x) { yes })]', '[[2, 3], 2, (null)]'],
  ['Arr:filter([1] @(x) { x })', 'Expect boolean, but got num.'],
  ['[Arr:reduce([1 2 3] Core:add) Arr:reduce([] Core:add 5) Arr:reduce([] Core:add) Arr:reduce([1] @(a x i) { [a x i] } _)]', '[6, 5, (null), [(null), 1, 1]]'],

  ['#o = {b: 1, a: 2} Obj:set(o "b" 3) Obj:set(o "__proto__" 4) [Obj:keys(o) Obj:kvs(o) Obj:get(o "b") Obj:get(o "x") Obj:has(o "a")]', '[["b", "a", "__proto__"], [["b", 3], ["a", 2], ["__proto__", 4]], 3, (null), yes]'],
  ['#o = {a: [1]} #p = Obj:copy(o) Arr:push(p.a 2) p.b <- 3 Json:stringify([o p])', '"[{"a":[1,2]},{"a":[1,2],"b":3}]"'],
  ['[Json:stringify({a: [1 _ @() {}], f: print}) Json:stringify(print)]', '["{"a":[1,null,null]}", "null"]'],
  ['#o = Json:parse("{\\"__proto__\\":{\\"a\\":1}}") [Obj:keys(o) o.a]', '[["__proto__"], (null)]'],
  ['[Date:parse("1970-01-02") Date:parse("x")]', '[86400000, NaN]'],
  ['Json:parse("{")', expect.stringContaining('JSON')],
])('%s gives %s', async (source, result) => {
  // toEqual rather than toBe, since the last row expects a matcher: the wording of JSON errors
  // depends on the engine.
  expect(await resultOf(source)).toEqual(result)
  // The same program again with WaitingScript in place of the default, so a result mustn't depend
  // on which of them runs it.
  expect(await resultOf(source, {}, {}, WaitingScript)).toEqual(result)
})

it('reads the clock of the place', async () => {
  // The date is built from local parts, so the test holds in any time zone. Its month 0 is
  // January, which the script must see as 1. Only Date is faked; real timers keep working while
  // the result is awaited.
  vi.useFakeTimers({ now: new Date(2026, 0, 2, 3, 4, 5), toFake: ['Date'] })
  expect(await resultOf('[Date:year() Date:month() Date:day() Date:hour() Date:minute() Date:second()]')).toBe('[2026, 1, 2, 3, 4, 5]')
  vi.useRealTimers()
})

it('calls at once and then at intervals, until it is cancelled', async () => {
  // The performance clock stands still, so code that measures by it sees no time pass.
  vi.spyOn(performance, 'now').mockReturnValue(0)
  vi.useFakeTimers({ toFake: ['setTimeout', 'setInterval', 'clearTimeout', 'clearInterval'] })
  const out = vi.fn()
  // The third argument asks for a call at once, so 1 is printed before "on". The calls after 10
  // and 20 milliseconds print 2 and 3, and the one that reaches 3 cancels the timer. It calls stop
  // twice, as a second cancellation must do no harm.
  await resultOf('$n <- 0 $stop <- _ @f() { n <- (n + 1) print(n) ? (n = 3) { stop() stop() } } stop <- Async:interval(10 f yes) print("on")', {}, { out })
  // Leaves time for ten intervals, of which only two may call the function. Nothing is awaited
  // before the check, so those calls have to finish while the time advances.
  vi.advanceTimersByTime(100)
  expect(out.mock.calls.map(([{ value }]) => value)).toEqual([1, 'on', 2, 3])
  vi.useRealTimers()
})
