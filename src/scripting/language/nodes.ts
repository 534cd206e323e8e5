interface Fields {
  num: { value: number }
  str: { value: string }
  bool: { value: boolean }
  null: object
  arr: { value: ScriptNode[] }
  obj: { value: Map<string, ScriptNode> }
  /** texts and expressions */
  tmpl: { tmpl: (string | ScriptNode)[] }
  fn: { args: string[] | null, children: ScriptNode[] }

  var: { name: string }
  prop: { obj: string, path: string[] }
  index: { arr: string, i: ScriptNode }
  /** The name may stand in a namespace: `Core:add`. Operators are calls, too. */
  call: { name: string, args: ScriptNode[] }
  propCall: { obj: string, path: string[], args: ScriptNode[] }

  /** `mut` is absent where a function is defined. */
  def: { name: string, expr: ScriptNode, mut?: boolean }
  assign: { name: string, expr: ScriptNode }
  inc: { name: string, expr: ScriptNode }
  dec: { name: string, expr: ScriptNode }
  propAssign: { obj: string, path: string[], expr: ScriptNode }
  indexAssign: { arr: string, i: ScriptNode, expr: ScriptNode }

  block: { statements: ScriptNode[] }
  return: { expr: ScriptNode }
  if: { cond: ScriptNode, then: ScriptNode, elseif: { cond: ScriptNode, then: ScriptNode }[], else?: ScriptNode | null }
  match: { about: ScriptNode, qs: { q: ScriptNode, a: ScriptNode }[], default?: ScriptNode | null }
  /** Either over the numbers from `from` to `to`, or so many `times`. */
  for: { var?: string, from?: ScriptNode, to?: ScriptNode, times?: ScriptNode, for: ScriptNode }
  forOf: { var: string, items: ScriptNode, for: ScriptNode }

  ns: { name: string, members: ScriptNode<'def' | 'ns'>[] }
  meta: { name: string | null, value: StaticNode }
  debug: { expr: ScriptNode }
}

export type NodeType = keyof Fields

/** One node of a program's syntax tree. */
export type ScriptNode<Type extends NodeType = NodeType> = { [T in Type]: { type: T } & Fields[T] }[Type]

/** What can stand in metadata. */
export type StaticNode = ScriptNode<'num' | 'str' | 'bool' | 'null'>
  | { type: 'arr', value: StaticNode[] } | { type: 'obj', value: Map<string, StaticNode> }
