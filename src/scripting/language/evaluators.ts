/*
 * Gives each kind of node in a script its value through a table with one evaluator per node type,
 * which evaluate looks up. Evaluators reach nested nodes through script._eval, blocks through
 * script._run and functions through script._fn, and pass along the Scope in which names are looked
 * up. Simple nodes answer at once with done, while generators can stop in the middle and go on
 * later, so a nested evaluation may wait. Lists, objects and numbers are changed in place, so a
 * change shows wherever the same record is held.
 */
import type { Evaluation } from './Evaluation'
import type { LumiScript } from './LumiScript'
import type { NodeType, ScriptNode } from './nodes'
import type { Scope } from './Scope'
import type { ScriptValue } from './values'
import { after, done, isDone, together } from './Evaluation'
import { checkedText, checkListLength, setElement, setMember } from './limits'
import { valToString } from './textForms'
import { ARR, assertArray, assertBoolean, assertFunction, assertNumber, assertObject, BOOL, eq, FN, NULL, NUM, OBJ, RETURN, STR } from './values'

/**
 * isRead is handed on only to parts whose value becomes the node's own, such as a chosen branch or
 * a loop's body. Conditions, operands and arguments are evaluated with the flag left out.
 */
type Evaluator<Type extends NodeType> = (node: ScriptNode<Type>, scope: Scope, script: LumiScript, isRead: boolean) => Evaluation

const evaluators: { [Type in NodeType]: Evaluator<Type> } = {
  num: ({ value }) => done(NUM(value)),
  str: ({ value }) => done(STR(value)),
  bool: ({ value }) => done(BOOL(value)),
  null: () => done(NULL),
  fn: ({ args, children }, scope) => done(FN(args, children, scope)),
  var: ({ name }, scope) => done(scope.get(name)),
  prop: ({ obj, path }, scope) => done(memberAt(scope.get(obj), path)),

  * arr({ value }, scope, script) {
    return ARR(yield* together(value, item => script._eval(item, scope)))
  },
  * obj({ value }, scope, script) {
    const members = new Map<string, ScriptValue>()
    // Members are evaluated one after another. Should a name come twice, the later value wins but
    // keeps the first one's place, as in any Map.
    for (const [name, member] of value)
      members.set(name, yield* script._eval(member, scope))
    return OBJ(members)
  },
  * tmpl({ tmpl }, scope, script) {
    let text = ''
    // The length is checked after each piece, so a template that grows too long fails there
    // instead of being built to its end.
    for (const item of tmpl)
      text = checkedText(text + (typeof item === 'string' ? item : textIn(yield* script._eval(item, scope))))
    return STR(text)
  },
  * index({ arr, i }, scope, script) {
    const list = scope.get(arr)
    assertArray(list)
    const position = yield* script._eval(i, scope)
    assertNumber(position)
    // Positions count from 1, so position 1 reads index 0. Position 0, a fraction or a place
    // behind the end finds nothing and gives null, whereas writing to such a position may fail in
    // setElement.
    return list.value[position.value - 1] ?? NULL
  },

  call: ({ name, args }, scope, script) => call(scope.get(name), args, scope, script),
  propCall: ({ obj, path, args }, scope, script) => call(memberAt(scope.get(obj), path), args, scope, script),

  * def({ name, expr }, scope, script) {
    // The expression is evaluated before the name is added, so it can't see the variable that it
    // defines.
    scope.add(name, yield* script._eval(expr, scope))
    return NULL
  },
  assign: ({ name, expr }, scope, script) => after(script._eval(expr, scope), (value) => {
    scope.assign(name, value)
    return done(NULL)
  }),
  inc: ({ name, expr }, scope, script) => change(name, expr, 1, scope, script),
  dec: ({ name, expr }, scope, script) => change(name, expr, -1, scope, script),
  * propAssign({ obj, path, expr }, scope, script) {
    // For `o.a.b <- 3` this walks to `o.a`, and the last name, `b`, is set there. Nothing is
    // created on the way: if `a` is missing, the holder is null and the assertion fails. With a
    // single name the path is empty and the holder is the variable's own value.
    const holder = memberAt(scope.get(obj), path.slice(0, -1))
    assertObject(holder)
    setMember(holder, path.at(-1)!, yield* script._eval(expr, scope))
    return NULL
  },
  * indexAssign({ arr, i, expr }, scope, script) {
    const list = scope.get(arr)
    assertArray(list)
    const position = yield* script._eval(i, scope)
    assertNumber(position)
    const value = yield* script._eval(expr, scope)
    // The position is compared with the list's length only now, after the value was evaluated. If
    // that evaluation pushes one element onto a list of two, position 4 is accepted.
    setElement(list, position.value, value)
    return NULL
  },

  block: ({ statements }, scope, script, isRead) => script._run(statements, scope.createChildScope(), isRead),
  * return({ expr }, scope, script) {
    const val = yield* script._eval(expr, scope)
    script.log('block:return', { scope: scope.name, val })
    return RETURN(val)
  },
  * if(node, scope, script, isRead) {
    // The node has a `cond` and a `then` just like its elseif entries, so one loop serves them
    // all. Conditions behind the first true one aren't evaluated, and a condition that isn't a
    // boolean fails.
    for (const { cond, then } of [node, ...node.elseif]) {
      const isSo = yield* script._eval(cond, scope)
      assertBoolean(isSo)
      if (isSo.value)
        return yield* script._eval(then, scope, isRead)
    }
    return node.else ? yield* script._eval(node.else, scope, isRead) : NULL
  },
  * match(node, scope, script, isRead) {
    const subject = yield* script._eval(node.about, scope)
    // The subject is evaluated once, the candidates only until one equals it.
    for (const { q, a } of node.qs) {
      if (eq(subject, yield* script._eval(q, scope)))
        return yield* script._eval(a, scope, isRead)
    }
    return node.default ? yield* script._eval(node.default, scope, isRead) : NULL
  },
  * for(node, scope, script, isRead) {
    if (node.times) {
      const times = yield* script._eval(node.times, scope)
      assertNumber(times)
      // With 3 times, turns 1, 2 and 3 are below 4. With 2.5 the bound is 3.5, which gives three
      // turns as well; 0, negative numbers and NaN give none.
      const most = times.value + 1
      return yield* repeat(node.for, script, isRead, turn => turn < most ? scope : undefined)
    }
    const from = yield* script._eval(node.from!, scope)
    const to = yield* script._eval(node.to!, scope)
    assertNumber(from)
    assertNumber(to)
    const [before, end] = [from.value, to.value + 1]
    return yield* repeat(node.for, script, isRead, turn => before + turn < end ? scopeWith(scope, node.var!, NUM(before + turn)) : undefined)
  },
  * forOf(node, scope, script, isRead) {
    const items = yield* script._eval(node.items, scope)
    assertArray(items)
    // The length is read anew for each turn, so elements that the body pushes onto the list get
    // their turns too.
    return yield* repeat(node.for, script, isRead, turn => turn <= items.value.length ? scopeWith(scope, node.var, items.value[turn - 1]!) : undefined)
  },

  * debug({ expr }, scope, script) {
    console.log(valToString(yield* script._eval(expr, scope)))
    return NULL
  },
  // Both are read before the program runs.
  ns: () => done(NULL),
  meta: () => done(NULL),
}

function call(fn: ScriptValue, args: ScriptNode[], scope: Scope, script: LumiScript): Evaluation {
  // Checked before the arguments are evaluated, so calling something that isn't a function fails
  // without any of their effects.
  assertFunction(fn)
  return after(together(args, arg => script._eval(arg, scope)), values => script._fn(fn, values))
}

/** Gives a node's value. Where it isn't read, loops keep none of theirs. */
export function evaluate(node: ScriptNode, scope: Scope, script: LumiScript, isRead: boolean): Evaluation {
  // The table ties each type to its evaluator, but TypeScript can't follow that `node.type` and
  // `node` belong together, hence the cast.
  return (evaluators[node.type] as Evaluator<NodeType>)(node, scope, script, isRead)
}

/** Turns count from 1, and end when there is no scope for one. A return ends only its turn. */
function* repeat(body: ScriptNode, script: LumiScript, isRead: boolean, scopeOf: (turn: number) => Scope | undefined): Evaluation {
  const values: ScriptValue[] = []
  let turn = 1

  function keep(value: ScriptValue): void {
    // push gives the new length, which is what the limit needs. An unread loop collects nothing
    // and ends with an empty list, however many turns it takes.
    if (isRead)
      checkListLength(values.push(value))
  }

  /** Takes turns until one has to wait. Not in the generator, whose loops browsers don't speed up. */
  function goOn(): Evaluation | undefined {
    for (let scope = scopeOf(turn); scope && !script.isPauseDue; scope = scopeOf(turn)) {
      // Counted up before the body runs: a turn that has to wait is finished in the generator
      // below, and the next goOn must not start it again.
      turn++
      const evaluation = script._eval(body, scope, isRead)
      if (!isDone(evaluation))
        return evaluation
      keep(evaluation.value)
    }
  }

  // goOn comes back without an evaluation both when the turns have run out and when a pause is
  // due. Either way the generator yields once, and this condition then decides whether to go on
  // with the same turn number.
  while (scopeOf(turn)) {
    const evaluation = goOn()
    if (evaluation)
      keep(yield* evaluation)
    else
      yield
  }
  return ARR(values)
}

/** The number's own record changes, and with it whatever else holds it. */
function* change(name: string, expr: ScriptNode, sign: 1 | -1, scope: Scope, script: LumiScript): Evaluation {
  const variable = scope.get(name)
  assertNumber(variable)
  const amount = yield* script._eval(expr, scope)
  assertNumber(amount)
  // Written only once both numbers have been checked. For `dec` on 5 with an amount of 2, this
  // adds -1 * 2 and leaves 3.
  variable.value += sign * amount.value
  return NULL
}

/**
 * Each turn gets a scope of its own, so a function created in the body keeps that turn's value.
 */
function scopeWith(scope: Scope, name: string, value: ScriptValue): Scope {
  return scope.createChildScope(new Map([[name, value]]))
}

/** Null, where a member on the way is missing. */
function memberAt(value: ScriptValue, path: string[]): ScriptValue {
  // An empty path gives the value itself, which propAssign relies on. A missing member ends the
  // walk with null at once, but a number in the middle of the path fails.
  for (const name of path) {
    assertObject(value)
    const member = value.value.get(name)
    if (!member)
      return NULL
    value = member
  }
  return value
}

/** What a value adds to a template. */
function textIn(value: ScriptValue): string {
  return value.type === 'str' || value.type === 'num' ? String(value.value) : ''
}
