/*
 * Turns syntax trees into nested lists and back. A node becomes its type's number followed by its
 * fields, and one table of formats drives both directions, so they can't drift apart. The walk
 * goes from `serializeOne` through the forms of the fields and back into `serializeOne` for nodes
 * within; reading does the same with `deserializeOne`.
 */
import type { NodeType, ScriptNode } from './nodes'

/** How a field of a node is stored. */
interface Form {
  write: (field: any) => unknown
  read: (data: any) => unknown
}

/**
 * An absent field is stored as null to hold its position, and it comes back as null.
 */
const plain: Form = { write: field => field ?? null, read: data => data }
/**
 * Here null comes back as undefined, so that `deserializeOne` leaves the field out: `~ 3 x` has no
 * `var`.
 */
const optional: Form = { write: plain.write, read: data => data || undefined }
const node: Form = { write: serializeOne, read: deserializeOne }
const nodes: Form = { write: serialize, read: deserialize }
/**
 * Pairs keep the order of the members, as `{b: 1, a: 2}` shows: `b` stays first.
 */
const members: Form = {
  write: (members: Map<string, ScriptNode>) => Array.from(members, ([name, member]) => [name, serializeOne(member)]),
  read: (data: [string, unknown][]) => new Map(data.map(([name, member]) => [name, deserializeOne(member)])),
}
/**
 * A text stays a text and a node becomes a list, so the two can be told apart when read.
 */
const template: Form = {
  write: (items: (string | ScriptNode)[]) => items.map(item => typeof item === 'string' ? item : serializeOne(item)),
  read: (data: unknown[]) => data.map(item => typeof item === 'string' ? item : deserializeOne(item)),
}

function pairs(first: string, second: string): Form {
  return {
    write: (pairs: Record<string, ScriptNode>[]) => pairs.map(pair => [serializeOne(pair[first]), serializeOne(pair[second])]),
    read: (data: unknown[][]) => data.map(pair => ({ [first]: deserializeOne(pair[0]), [second]: deserializeOne(pair[1]) })),
  }
}

/** Stored programs know the types by these numbers, and the fields by their order. */
const formats = new Map<number, [type: NodeType, fields: Record<string, Form>]>([
  [0, ['def', { name: plain, mut: plain, expr: node }]],
  [1, ['assign', { name: plain, expr: node }]],
  [2, ['call', { name: plain, args: nodes }]],
  [3, ['return', { expr: node }]],
  [4, ['if', { cond: node, then: node, elseif: pairs('cond', 'then'), else: node }]],
  [5, ['for', { var: optional, from: node, to: node, times: node, for: node }]],
  [6, ['forOf', { var: plain, items: node, for: node }]],
  [7, ['var', { name: plain }]],
  [8, ['null', {}]],
  [9, ['bool', { value: plain }]],
  [10, ['num', { value: plain }]],
  [11, ['str', { value: plain }]],
  [12, ['arr', { value: nodes }]],
  [13, ['fn', { args: plain, children: nodes }]],
  [14, ['obj', { value: members }]],
  [15, ['prop', { obj: plain, path: plain }]],
  [16, ['propCall', { obj: plain, path: plain, args: nodes }]],
  [17, ['index', { arr: plain, i: node }]],
  [18, ['block', { statements: nodes }]],
  [19, ['tmpl', { tmpl: template }]],
  [20, ['ns', { name: plain, members: nodes }]],
  [21, ['match', { about: node, qs: pairs('q', 'a'), default: node }]],
  [22, ['meta', { name: plain, value: node }]],
  [23, ['propAssign', { obj: plain, path: plain, expr: node }]],
  [24, ['indexAssign', { arr: plain, i: node, expr: node }]],
  [25, ['inc', { name: plain, expr: node }]],
  [26, ['dec', { name: plain, expr: node }]],
  // 27 isn't taken.
  [28, ['debug', { expr: node }]],
])
/**
 * The way back from type to number, derived so that each number is written down only once.
 */
const tags = new Map(Array.from(formats, ([tag, [type]]) => [type, tag]))

/** A program as lists that JSON can hold. */
export function serialize(nodes: readonly ScriptNode[]): unknown[] {
  return nodes.map(serializeOne)
}

export function serializeOne(node: ScriptNode | null | undefined): unknown[] | null {
  if (!node)
    return null
  const tag = tags.get(node.type)!
  const fields = Object.entries(formats.get(tag)![1])
  return [tag, ...fields.map(([name, form]) => form.write(node[name as keyof ScriptNode]))]
}

export function deserialize(list: readonly unknown[]): ScriptNode[] {
  return list.map(data => deserializeOne(data)!)
}

export function deserializeOne(data: unknown): ScriptNode | undefined {
  if (data === null || data === undefined)
    return
  // Whatever is no list, or begins with an unknown number such as 27, ends in `fail`.
  const [type, fields] = (Array.isArray(data) && formats.get(data[0])) || fail()
  const read = Object.entries(fields).map(([name, form], i) => [name, form.read((data as unknown[])[i + 1])])
  // A missing node is read as undefined and dropped here, so an `else` that was null is absent
  // afterwards.
  return { type, ...Object.fromEntries(read.filter(([, field]) => field !== undefined)) }
}

function fail(): never {
  throw new Error('deserialization failed')
}
