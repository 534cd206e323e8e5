/*
 * Feeds readPageDocument with malformed and very deeply nested Pages, and hands its blocks on to
 * collectPageVars to see which variables they give. Each case goes through `read`, whose cast lets
 * plain objects pass as Pages.
 */
import type { PageDocument } from '@/core/api/records/page'
import { expect, it } from 'vitest'
import { readPageDocument } from './readPageDocument'
import { collectPageVars } from './variables/collectPageVars'

const read = (page: object) => readPageDocument(page as PageDocument)

it('keeps what fits of a stranger\'s blocks', () => {
  const { content } = read({ content: [
    { id: 'a', type: 'text', text: { __v_isVNode: true }, own: [1] },
    { type: 'radioButton', values: ['a', 1], default: 5, name: null },
    { id: 'b', type: 'numberInput', default: '5' },
    { id: 'c', type: 'script', children: 'x' },
    null,
    'text',
  ] })
  // The radio button loses `values` because of the one number in it, and `default` because that
  // must be a text there, while null counts as fitting. Entries that are no objects are gone
  // altogether.
  expect(content).toEqual([
    { id: 'a', type: 'text', own: [1] },
    { id: '', type: 'radioButton', name: null },
    { id: 'b', type: 'numberInput' },
    { id: 'c', type: 'script', children: [] },
  ])
  expect(read({ content: 5, variables: { length: 3 } })).toMatchObject({ content: [], variables: [] })
})

it('cuts what nests without end', () => {
  let block: object = { type: 'text' }
  let variable: object = { type: 'number' }
  for (let i = 0; i < 5000; i++) {
    block = { type: 'section', children: [block] }
    variable = { type: 'not', args: [variable] }
  }
  const { content, variables } = read({ content: [block], variables: [variable] })
  // Cut at 30 levels, both together stay below 5000 characters. Uncut, either would be longer by
  // itself.
  expect(JSON.stringify(content).length + JSON.stringify(variables).length).toBeLessThan(5000)
})

it('finds the variables of all input blocks, in their order', () => {
  const { content } = read({ content: [
    { type: 'section', children: [{ type: 'textInput', name: 'a' }, { type: 'if', children: [{ type: 'switch', name: 'c' }] }] },
    { type: 'counter', name: 'b', default: 3 },
    { type: 'numberInput', name: 'n', default: 4 },
    { type: 'textInput' },
  ] })
  // A counter begins with 0 whatever its default says, and a block without a name still gets its
  // entry.
  expect(collectPageVars(content)).toEqual([
    { name: 'a', type: 'string', value: '' },
    { name: 'c', type: 'boolean', value: false },
    { name: 'b', type: 'number', value: 0 },
    { name: 'n', type: 'number', value: 4 },
    { name: '', type: 'string', value: '' },
  ])
})
