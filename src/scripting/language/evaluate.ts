/*
 * Turns one syntax node into its value, or into an evaluation that still has to wait. Composite
 * nodes hand their parts to `script._eval`, which counts the step and the depth and comes back
 * here, so the tree is walked by mutual recursion. What follows on a part's value is chained with
 * `after`, as any part may have to wait. Variables are shared through the scope chain; a missing
 * name or a value of the wrong type ends the evaluation by throwing.
 */
import type { Evaluation, Result } from './Evaluation'
import type { LumiScript } from './LumiScript'
import type { ScriptNode } from './nodes'
import type { Scope } from './Scope'
import type { ScriptValue } from './values'
import { after, firstOf, inTurn, repeat, together } from './Evaluation'
import { checkedText, checkListLength, setElement, setMember } from './limits'
import { valToString } from './textForms'
import { ARR, assertArray, assertBoolean, assertFunction, assertNumber, assertObject, BOOL, eq, FN, NULL, NUM, OBJ, RETURN, STR } from './values'

/**
 * Gives a node's value. Where it isn't read, loops keep none of theirs.
 *
 * Every step of every program comes through here. Browsers run it fastest as a switch that makes no functions: what
 * may have to wait stands below.
 */
export function evaluate(node: ScriptNode, scope: Scope, script: LumiScript, isRead: boolean): Result {
  switch (node.type) {
    case 'num':
      // `inc` and `dec` change a number's record in place, so each evaluation of a literal needs a
      // record of its own.
      return NUM(node.value)
    case 'str':
      return STR(node.value)
    case 'bool':
      return BOOL(node.value)
    case 'null':
      return NULL
    case 'fn':
      // The function keeps the scope it was made in. `callOwn` puts a child of that one under each
      // call, so it sees the variables around its definition, not those around its caller.
      return FN(node.args, node.children, scope)
    case 'arr':
      return after(valuesOf(node.value, scope, script), ARR)
    case 'obj':
      return makeObject(node, scope, script)
    case 'tmpl':
      return fillTemplate(node, scope, script)

    case 'var':
      return scope.get(node.name)
    case 'prop':
      return memberAt(scope.get(node.obj), node.path)
    case 'index':
      return elementAt(node, scope, script)
    case 'call':
      return call(scope.get(node.name), node.args, scope, script, isRead)
    case 'propCall':
      return call(memberAt(scope.get(node.obj), node.path), node.args, scope, script, isRead)

    case 'def':
      return define(node, scope, script)
    case 'assign':
      return assign(node, scope, script)
    case 'inc':
      return change(node, 1, scope, script)
    case 'dec':
      return change(node, -1, scope, script)
    case 'propAssign':
      return assignMember(node, scope, script)
    case 'indexAssign':
      return assignElement(node, scope, script)

    case 'block':
      // `Scope.add` looks for a taken name only in its own scope, so a block may define a name
      // that exists further out.
      return script._run(node.statements, scope.createChildScope(), isRead)
    case 'return':
      return giveBack(node, scope, script)
    case 'if':
      return choose(node, scope, script, isRead)
    case 'match':
      return match(node, scope, script, isRead)
    case 'for':
      return node.times ? repeatTimes(node, scope, script, isRead) : countUp(node, scope, script, isRead)
    case 'forOf':
      return goThrough(node, scope, script, isRead)

    case 'debug':
      return after(script._eval(node.expr, scope), debug)
    // Both are read before the program runs.
    case 'ns':
    case 'meta':
      return NULL
  }
}

// ---- Values

function valuesOf(nodes: ScriptNode[], scope: Scope, script: LumiScript): Result<ScriptValue[]> {
  return together(nodes, node => script._eval(node, scope))
}

function makeObject({ value }: ScriptNode<'obj'>, scope: Scope, script: LumiScript): Result {
  const members = new Map<string, ScriptValue>()
  // Memory doesn't look into closures. What a callback still needs is therefore named to `after`
  // too, here the members gathered so far.
  return after(
    inTurn([...value], ([name, member]) => after(script._eval(member, scope), value => members.set(name, value))),
    () => OBJ(members),
    members,
  )
}

function fillTemplate({ tmpl }: ScriptNode<'tmpl'>, scope: Scope, script: LumiScript): Result {
  return after(
    inTurn(tmpl, item => typeof item === 'string' ? item : after(script._eval(item, scope), textIn)),
    texts => STR(texts.reduce((text, added) => checkedText(text + added), '')),
  )
}

/** What a value adds to a template. */
function textIn(value: ScriptValue): string {
  // Booleans, null, lists, objects and functions add nothing, rather than failing.
  return value.type === 'str' || value.type === 'num' ? String(value.value) : ''
}

function numberOf(node: ScriptNode, scope: Scope, script: LumiScript): Result<number> {
  return after(script._eval(node, scope), (value) => {
    assertNumber(value)
    return value.value
  })
}

/** Null, where a member on the way is missing. */
function memberAt(value: ScriptValue, path: string[]): ScriptValue {
  // An empty path gives the value itself, which `assignMember` relies on for a path of one name.
  // Only a missing member gives null: if one on the way exists but isn't an object, the next round
  // throws.
  for (const name of path) {
    assertObject(value)
    const member = value.value.get(name)
    if (!member)
      return NULL
    value = member
  }
  return value
}

function elementAt({ arr, i }: ScriptNode<'index'>, scope: Scope, script: LumiScript): Result {
  const list = scope.get(arr)
  assertArray(list)
  // Positions count from 1: 1 reads index 0. Position 0, one past the end or a fraction finds
  // nothing and gives null.
  return after(numberOf(i, scope, script), position => list.value[position - 1] ?? NULL, list)
}

function call(fn: ScriptValue, args: ScriptNode[], scope: Scope, script: LumiScript, isRead: boolean): Result {
  assertFunction(fn)
  return after(valuesOf(args, scope, script), values => script._fn(fn, values, isRead), fn)
}

function debug(value: ScriptValue): ScriptValue {
  console.log(valToString(value))
  return NULL
}

// ---- Changes

function define({ name, expr }: ScriptNode<'def'>, scope: Scope, script: LumiScript): Result {
  // The name is added only once its value is there, so the expression can still read an outer
  // variable of that name. A function can call itself all the same, as it looks the name up when
  // it runs.
  return after(script._eval(expr, scope), (value) => {
    scope.add(name, value)
    return NULL
  })
}

function assign({ name, expr }: ScriptNode<'assign'>, scope: Scope, script: LumiScript): Result {
  return after(script._eval(expr, scope), (value) => {
    // This puts another value under the name. Whatever else holds the former one keeps it
    // unchanged, unlike with `change`.
    scope.assign(name, value)
    return NULL
  })
}

/** The number's own record changes, and with it whatever else holds it. */
function change({ name, expr }: ScriptNode<'inc' | 'dec'>, sign: 1 | -1, scope: Scope, script: LumiScript): Result {
  const variable = scope.get(name)
  assertNumber(variable)
  return after(numberOf(expr, scope, script), (amount) => {
    // With 10 in the variable and an amount of 3, `dec` gives 10 + -1 * 3 = 7.
    variable.value += sign * amount
    return NULL
  })
}

function assignMember({ obj, path, expr }: ScriptNode<'propAssign'>, scope: Scope, script: LumiScript): Result {
  // For `a.b.c` the path is `b`, `c`: it walks to `b` and sets `c` there. Nothing is created on
  // the way; a missing `b` comes back as null and is refused before the expression runs.
  const holder = memberAt(scope.get(obj), path.slice(0, -1))
  assertObject(holder)
  return after(script._eval(expr, scope), (value) => {
    setMember(holder, path.at(-1)!, value)
    return NULL
  }, holder)
}

function assignElement({ arr, i, expr }: ScriptNode<'indexAssign'>, scope: Scope, script: LumiScript): Result {
  const list = scope.get(arr)
  assertArray(list)
  // The list is found first, then the position, then the value. Nothing is subtracted here, unlike
  // in `elementAt`: `setElement` gets the position as the program counts it.
  return after(numberOf(i, scope, script), position => after(script._eval(expr, scope), (value) => {
    setElement(list, position, value)
    return NULL
  }, list), list)
}

// ---- Choices

function giveBack({ expr }: ScriptNode<'return'>, scope: Scope, script: LumiScript): Result {
  return after(script._eval(expr, scope), (val) => {
    script.log['block:return']?.({ scope: scope.name, val })
    // The wrapper makes every `_run` around it stop and pass it on, out through nested blocks,
    // until `callOwn` unwraps it.
    return RETURN(val)
  })
}

function choose(node: ScriptNode<'if'>, scope: Scope, script: LumiScript, isRead: boolean): Result {
  // Only a boolean will do as a condition; a number or a text throws.
  const holds = (cond: ScriptNode) => after(script._eval(cond, scope), (isSo) => {
    assertBoolean(isSo)
    return isSo.value
  })
  return after(holds(node.cond), isSo => isSo
    ? script._eval(node.then, scope, isRead)
    : after(
        firstOf(node.elseif, ({ cond }) => holds(cond)),
        branch => evalIfThere(branch?.then ?? node.else, scope, script, isRead),
      ))
}

function match({ about, qs, default: otherwise }: ScriptNode<'match'>, scope: Scope, script: LumiScript, isRead: boolean): Result {
  // The subject is evaluated once, then compared with each `q`. For a subject of 2 and the cases 1
  // and 2, the second one's `a` is evaluated.
  return after(script._eval(about, scope), subject => after(
    firstOf(qs, ({ q }) => after(script._eval(q, scope), value => eq(subject, value))),
    found => evalIfThere(found?.a ?? otherwise, scope, script, isRead),
    subject,
  ))
}

function evalIfThere(node: ScriptNode | null | undefined, scope: Scope, script: LumiScript, isRead: boolean): Result {
  // An `if` or `match` without a fitting branch gives null.
  return node ? script._eval(node, scope, isRead) : NULL
}

// ---- Loops

function repeatTimes(node: ScriptNode<'for'>, scope: Scope, script: LumiScript, isRead: boolean): Result {
  // 3 gives the turns 1, 2 and 3, as 4 < 4 fails; 0 gives none, and 2.5 gives three. There is no
  // variable to bind, so all turns share the surrounding scope.
  return after(numberOf(node.times!, scope, script), times =>
    loop(node.for, script, isRead, turn => turn < times + 1 ? scope : undefined))
}

function countUp({ var: name, from, to, for: body }: ScriptNode<'for'>, scope: Scope, script: LumiScript, isRead: boolean): Result {
  return after(script._eval(from!, scope), from => after(script._eval(to!, scope), (to) => {
    assertNumber(from)
    assertNumber(to)
    // Both bounds are fixed before the first turn. From 0 to 3 the variable is 1, 2, 3. Each turn
    // gets a new number, so a body that changes it doesn't disturb the count.
    const [before, end] = [from.value, to.value + 1]
    return loop(body, script, isRead, turn => before + turn < end ? scopeWith(scope, name!, NUM(before + turn)) : undefined)
  }))
}

function goThrough({ var: name, items, for: body }: ScriptNode<'forOf'>, scope: Scope, script: LumiScript, isRead: boolean): Result {
  return after(script._eval(items, scope), (items) => {
    assertArray(items)
    // The length is read anew at each turn, so elements appended by the body are visited too. The
    // variable holds the element's own record: `inc` on it changes the list.
    return loop(body, script, isRead, turn => turn <= items.value.length ? scopeWith(scope, name, items.value[turn - 1]!) : undefined, items)
  })
}

/** Turns count from 1, and end when there is no scope for one. A return ends only its turn. */
function loop(body: ScriptNode, script: LumiScript, isRead: boolean, scopeOf: (turn: number) => Scope | undefined, items?: ScriptValue): Result {
  const values: ScriptValue[] = []
  let turn = 0

  function keep(value: ScriptValue): true {
    // Without a reader the list stays empty, however many turns there are.
    if (isRead)
      checkListLength(values.push(value))
    return true
  }

  return after(repeat(() => {
    // This comes before `turn` is raised, so a pause skips nothing. A body that calls no function
    // would otherwise never let the page go on.
    if (script.runner.isPauseDue())
      return pause()
    const scope = scopeOf(++turn)
    // False, for want of a scope, ends the repetition; `keep` gives true to go on.
    return !!scope && after(script._eval(body, scope, isRead), keep, scope)
  }, [values, items]), () => ARR(values))
}

/** A turn that does nothing. */
function* pause(): Evaluation<true> {
  // A bare yield leaves the strand ready, and the runner looks at the clock before going on with
  // it.
  yield
  return true
}

function scopeWith(scope: Scope, name: string, value: ScriptValue): Scope {
  // A scope for each turn lets a function made in the body keep that turn's variable.
  return scope.createChildScope(new Map([[name, value]]))
}
