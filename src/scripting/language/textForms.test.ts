/*
 * Expects a node's type in capitals, with its value or name in brackets, which a value of 0 leaves
 * out.
 */
import { expect, it } from 'vitest'
import { nodeToString } from './textForms'

it.each([
  ['NUM (5)', { type: 'num', value: 5 }],
  ['NUM', { type: 'num', value: 0 }],
  ['CALL (print)', { type: 'call', name: 'print', args: [] }],
  ['IF', { type: 'if', cond: null, then: null }],
])('names a node %s', (label, node) => expect(nodeToString(node as any)).toBe(label))
