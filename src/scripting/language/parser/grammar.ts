/*
 * Builds a parser without tokens out of the Reader's small rules, which turns a text without
 * comments into syntax nodes. `program` is the way in: it reads statements parted by blanks, and
 * each statement is tried as a definition, an assignment and so on before it is taken as a plain
 * expression. The first rule that fits wins, so the order in each `either` belongs to the
 * language. Rules that contain themselves go through the function declarations at the end, which
 * share what the Reader remembers for each place.
 */
import type { ScriptNode, StaticNode } from '../nodes'
import type { Reader, Rule } from './Reader'
import type { Expectation } from './SyntaxError'
import { characters, either, into, literal, many, optional, sequence, silent } from './Reader'
import { readTemplate, readText } from './texts'

// The language has no tokens: what fits first counts, and blanks decide what fits. `[5 - 1]` has three elements.

const pad = silent(characters(0, ' ', '\t', '\r', '\n'))
const gap = silent(characters(1, ' ', '\t', '\r', '\n'))
const linePad = silent(characters(0, ' ', '\t'))
/**
 * `optional` gives null where the comma is missing, and `silent` turns that into `nothing`, so
 * this rule fits at every place and never stops a sequence.
 */
const comma = silent(optional(literal(',')))
const separator = silent(optional(either(literal(','), literal(';'))))

// ---- Names

const letters: Expectation = { type: 'class', parts: [['A', 'Z'], ['a', 'z'], '_'], inverted: false, ignoreCase: false }
/**
 * Only the whole word is compared, so `yes2` and `_a` are still names.
 */
const reservedWords = new Set(['_', 'yes', 'no'])

function name(reader: Reader): string | undefined {
  const start = reader.at
  const word = reader.match(/[A-Z_]\w*/iy)
  if (word && !reservedWords.has(word))
    return word
  // `match` has already moved the reader past a reserved word, so it has to go back before the
  // miss is noted and another rule tries this place.
  reader.at = start
  return reader.miss(letters)
}

const namespacedName = into(sequence(name, many(sequence(':', name))), ([first, others]) => [first, ...others.flat()].join(':'))
/**
 * At least one member is needed. A bare `x` therefore fits neither `prop` nor `propCall` and is
 * left to later rules.
 */
const path = into(many(sequence('.', name), 1), names => names.flat())

/** Items with blanks between them, and perhaps commas. */
function listed<T>(item: Rule<T>): Rule<T[]> {
  // The comma may be left out but the blank may not, and the comma has to touch the item before
  // it: `f(1, 2)` and `f(1 2)` fit, `f(1,2)` and `f(1 , 2)` don't.
  return into(sequence(item, many(sequence(comma, gap, item))), ([first, others]) => [first, ...others!.map(([other]) => other)] as T[])
}

/**
 * Empty brackets give null here, but an empty list in `callArguments`.
 */
const parameters = into(sequence('(', pad, optional(listed(namespacedName)), pad, ')'), ([names]) => names)
const callArguments = into(sequence('(', pad, optional(listed(expression)), pad, ')'), ([args]) => args ?? [])

// ---- Literals

const digits: Expectation = { type: 'class', parts: [['0', '9']], inverted: false, ignoreCase: false }

function numberLiteral(reader: Reader): ScriptNode<'num'> | undefined {
  // A leading zero ends the number, so `[01,2]` holds 0, 1 and 2. A sign has to touch its digit,
  // or it is read as a boolean. The match is a text, so even "0" counts as found below.
  const number = reader.match(/[+-]?(?:[1-9]\d+|\d)/y)
  return number ? { type: 'num', value: Number(number) } : reader.miss(digits)
}

/**
 * The pattern must be sticky, as the reader sets its `lastIndex`. Each match gets its own copy of
 * the node, so that two places in a tree don't share one object.
 */
function word<Node>(pattern: RegExp, text: string, node: Node): Rule<Node> {
  return reader => reader.match(pattern) ? { ...node } : reader.miss({ type: 'literal', text, ignoreCase: false })
}

const textLiteral = into(readText, (value): ScriptNode<'str'> => ({ type: 'str', value }))
const booleanLiteral = either<ScriptNode<'bool'>>(
  word(/(?:yes|\+)(?!\w)/y, 'yes', { type: 'bool', value: true }),
  word(/(?:no|-)(?!\w)/y, 'no', { type: 'bool', value: false }),
)
const nullLiteral = word<ScriptNode<'null'>>(/_\b/y, '_', { type: 'null' })

function listLiteral<T>(item: Rule<T>): Rule<{ type: 'arr', value: T[] }> {
  // No blank is needed between elements, unlike between arguments. `[5 -1]` has the two elements 5
  // and -1, as the sign touches the digit.
  const items = many(sequence(item, pad, comma, pad))
  return into(sequence('[', pad, items, pad, ']'), ([items]) => ({ type: 'arr', value: items.map(([item]) => item) as T[] }))
}

function objectLiteral<T>(item: Rule<T>): Rule<{ type: 'obj', value: Map<string, T> }> {
  // The blank after the colon is required, so `{a:1}` is refused. Where a name comes twice, the
  // Map below keeps the later value.
  const members = many(sequence(name, pad, ':', gap, item, pad, separator, pad))
  return into(sequence('{', pad, members, pad, '}'), ([members]) => ({ type: 'obj', value: new Map(members as unknown as [string, T][]) }))
}

const anyStatic = either<StaticNode>(numberLiteral, textLiteral, booleanLiteral, listLiteral(staticLiteral), objectLiteral(staticLiteral), nullLiteral)

// ---- Expressions

const propCall = into(sequence(namespacedName, path, callArguments), ([obj, path, args]): ScriptNode => ({ type: 'propCall', obj, path, args }))
/**
 * Has to be tried after `propCall`: it would fit the beginning of `x.y(1)` and leave the brackets
 * unread.
 */
const prop = into(sequence(namespacedName, path), ([obj, path]): ScriptNode => ({ type: 'prop', obj, path }))
/**
 * The bracket has to touch the name, so `[a [1]]` is a list of two elements and no access by
 * index.
 */
const index = into(sequence(namespacedName, '[', pad, expression, pad, ']'), ([arr, i]): ScriptNode => ({ type: 'index', arr, i }))
const returned = into(sequence('<<', pad, expression), ([expr]): ScriptNode => ({ type: 'return', expr }))
const printed = into(sequence('<:', pad, expression), ([expr]): ScriptNode => ({ type: 'call', name: 'print', args: [expr] }))

/**
 * Their number carries no meaning: `.? b 2` and `..? b 2` read alike.
 */
const dots = silent(many(literal('.'), 1))
const elseIf = into(sequence(dots, '?', pad, expression, pad, expression), ([cond, then]) => ({ cond, then }))
const elseIfs = into(sequence(elseIf, many(sequence(pad, elseIf))), ([first, others]) => [first, ...others.flat()])
/**
 * An inner choice takes all the branches it can reach. In `? a ? b 1 . 2` the 2 belongs to `b`,
 * and the outer choice has null as its `else`.
 */
const choice = into(
  sequence('?', gap, expression, gap, expression, optional(sequence(gap, elseIfs)), optional(sequence(gap, dots, pad, expression))),
  ([cond, then, elseif, otherwise]): ScriptNode => ({ type: 'if', cond, then, elseif: elseif?.[0] ?? [], else: otherwise?.[0] ?? null }),
)

const matchCase = into(sequence(expression, pad, '=>', pad, expression, pad), ([q, a]) => ({ q, a }))
/**
 * Tried after `choice`, which also begins to read `? x { 1 => 2 }` but fails, since `{ 1 => 2 }`
 * is no expression. `?x` without a blank can only be a match.
 */
const match = into(
  sequence('?', pad, expression, pad, '{', pad, many(matchCase, 1), optional(sequence('*', pad, '=>', pad, expression, pad)), pad, '}'),
  ([about, qs, otherwise]): ScriptNode => ({ type: 'match', about, qs, default: otherwise?.[0] ?? null }),
)

/**
 * The comma has to touch what stands before it, except right after the name. So `#i = 1, 3` runs
 * from 1 to 3, while `#i = 1 , 3` is refused.
 */
const range = sequence('#', name, pad, optional(sequence('=', pad, expression)), comma, pad, expression)
const counted = into(
  either(sequence('~', pad, '(', range, ')', gap, expression), sequence('~', gap, range, gap, expression)),
  ([[name, from, to], body]): ScriptNode => ({ type: 'for', var: name, from: from?.[0] ?? { type: 'num', value: 0 }, to, for: body }),
)
/**
 * In `~ (a + b) x` the first form fails at the plus sign. The second then reads the brackets as an
 * operation that gives the number of times.
 */
const repeated = into(
  either(sequence('~', pad, '(', expression, ')', gap, expression), sequence('~', gap, expression, gap, expression)),
  ([times, body]): ScriptNode => ({ type: 'for', times, for: body }),
)
const source = sequence('#', name, pad, comma, pad, expression)
const forEach = into(
  either(sequence('~~', pad, '(', source, ')', gap, expression), sequence('~~', gap, source, gap, expression)),
  ([[name, items], body]): ScriptNode => ({ type: 'forOf', var: name, items, for: body }),
)

const functionRest = into(
  sequence(parameters, pad, '{', pad, optional(statements), pad, '}'),
  ([args, children]): ScriptNode => ({ type: 'fn', args, children: children ?? [] }),
)
const functionLiteral = into(sequence('@', functionRest), ([fn]) => fn)
/**
 * Only spaces and tabs may stand inside the braces around the expression. After a line break the
 * brace is an ordinary character of the template.
 */
const template = into(readTemplate(into(sequence('{', linePad, expression, linePad, '}'), ([node]) => node)), (tmpl): ScriptNode => ({ type: 'tmpl', tmpl }))
const call = into(sequence(namespacedName, callArguments), ([name, args]): ScriptNode => ({ type: 'call', name, args }))

const operators = {
  '=': 'eq',
  '!=': 'neq',
  '&': 'and',
  '|': 'or',
  '+': 'add',
  '-': 'sub',
  '*': 'mul',
  '/': 'div',
  '%': 'mod',
  '>=': 'gteq',
  '<=': 'lteq',
  '>': 'gt',
  '<': 'lt',
}
/**
 * Each half includes the closing bracket, so a pair of brackets holds exactly one operator and no
 * precedence is needed. `(1 + 2 + 3)` is refused, `((1 + 2) + 3)` becomes `Core:add` of a
 * `Core:add` and 3.
 */
const secondHalf = either(...Object.entries(operators).map(([sign, name]) =>
  into(sequence(sign, pad, expression, pad, ')'), ([operand]) => ({ name: `Core:${name}`, operand })),
))
const operation = into(
  sequence('(', pad, expression, pad, secondHalf),
  ([first, { name, operand }]): ScriptNode => ({ type: 'call', name, args: [first, operand] }),
)

const variable = into(namespacedName, (name): ScriptNode => ({ type: 'var', name }))
/**
 * Needs at least one statement. `{}` is an empty object, because object literals are tried first.
 */
const block = into(sequence('{', pad, statements, pad, '}'), ([statements]): ScriptNode => ({ type: 'block', statements }))

const anyExpression = either<ScriptNode>(
  propCall,
  prop,
  index,
  returned,
  printed,
  choice,
  match,
  counted,
  repeated,
  forEach,
  functionLiteral,
  numberLiteral,
  template,
  textLiteral,
  call,
  operation,
  booleanLiteral,
  listLiteral(expression),
  objectLiteral(expression),
  nullLiteral,
  variable,
  block,
)

// ---- Statements

const definition = either<ScriptNode<'def'>>(
  into(sequence('#', name, pad, '=', pad, expression), ([name, expr]) => ({ type: 'def', name, expr, mut: false })),
  into(sequence('$', name, pad, '<-', pad, expression), ([name, expr]) => ({ type: 'def', name, expr, mut: true })),
)
const functionDefinition = into(sequence('@', name, functionRest), ([name, expr]): ScriptNode<'def'> => ({ type: 'def', name, expr }))

/**
 * Takes a name without a namespace, while the assignments to members and elements below accept
 * one.
 */
function assignment(type: 'assign' | 'inc' | 'dec', sign: string): Rule<ScriptNode> {
  return into(sequence(name, pad, sign, pad, expression), ([name, expr]) => ({ type, name, expr }))
}
const propAssignment = into(sequence(namespacedName, path, pad, '<-', pad, expression), ([obj, path, expr]): ScriptNode => ({ type: 'propAssign', obj, path, expr }))
const indexAssignment = into(
  sequence(namespacedName, '[', pad, expression, pad, ']', pad, '<-', pad, expression),
  ([arr, i, expr]): ScriptNode => ({ type: 'indexAssign', arr, i, expr }),
)

const member = either<ScriptNode<'def' | 'ns'>>(definition, functionDefinition, namespace)
const members = into(sequence(member, many(sequence(gap, member))), ([first, others]) => [first, ...others.flat()])
const anyNamespace = into(
  sequence('::', gap, name, gap, '{', pad, optional(members), pad, '}'),
  ([name, members]): ScriptNode<'ns'> => ({ type: 'ns', name, members: members ?? [] }),
)

/**
 * The form with a name goes first. In `### yes` the reserved word is no name, so the second form
 * reads it as the value true.
 */
const metadata = either<ScriptNode>(
  into(sequence('###', linePad, name, pad, staticLiteral), ([name, value]) => ({ type: 'meta', name, value })),
  into(sequence('###', linePad, staticLiteral), ([value]) => ({ type: 'meta', name: null, value })),
)
const debug = into(sequence('<<<', pad, expression), ([expr]): ScriptNode => ({ type: 'debug', expr }))

/**
 * Expressions come last, since `x` alone would fit the start of `x <- 1`. As a statement `x <-1`
 * assigns 1, while `(x <-1)` compares with -1, because assignments are no expressions.
 */
const statement = either<ScriptNode>(
  definition,
  assignment('inc', '+<-'),
  assignment('dec', '-<-'),
  assignment('assign', '<-'),
  propAssignment,
  indexAssignment,
  functionDefinition,
  namespace,
  metadata,
  debug,
  expression,
)
const anyStatements = into(sequence(statement, many(sequence(gap, statement))), ([first, others]) => [first, ...others.flat()])

/** A whole text without comments; null when it holds no statement. */
export const program = into(sequence(pad, optional(statements), pad), ([statements]) => statements)

// What can stand within itself. As functions, so that the rules above can name them.

function expression(reader: Reader): ScriptNode | undefined {
  // `once` remembers by rule and place. Without it, `choice` and `match` would each read the same
  // condition again, and the work would double with every nested `? `. It also limits the depth.
  return reader.once(anyExpression)
}

function staticLiteral(reader: Reader): StaticNode | undefined {
  return reader.once(anyStatic)
}

function namespace(reader: Reader): ScriptNode<'ns'> | undefined {
  return reader.once(anyNamespace)
}

function statements(reader: Reader): ScriptNode[] | undefined {
  return reader.once(anyStatements)
}

/** For the first pass, which has to find out where a template ends. */
export { template }
