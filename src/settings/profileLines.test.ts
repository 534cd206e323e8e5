/*
 * Plays a form through a change of the account's lines: the lines saved before, typing by line
 * index, the lines saved afterwards, and what the form should show.
 */
import { expect, it } from 'vitest'
import { followLines } from './profileLines'

/**
 * 'a:1' is a filled line, ':' one whose name and value are empty.
 */
function pair(text: string) {
  const [name = '', value = ''] = text.split(':')
  return { name, value }
}

it.each([
  ['follows another window', 'a:1 b:2', {}, 'b:3 c:4', 'b:3 c:4'],
  ['keeps what is typed in the line where it belongs', 'a:1 b:2', { 1: 'b:2!' }, 'b:2 a:0', 'b:2! a:0'],
  ['keeps a line that another window has removed', 'a:1 b:2', { 1: 'b:2!' }, 'a:1', 'a:1 b:2!'],
  ['takes over what was saved', 'a:1', { 1: 'new:2' }, 'a:1 new:2', 'a:1 new:2'],
  ['keeps what was typed since', 'a:1', { 1: 'new:23' }, 'a:1 new:2', 'a:1 new:23'],
  ['lets go of a line that was emptied', 'a:1 b:2', { 0: ':' }, 'b:2', 'b:2'],
])('%s', (_, before, typed, after, shown) => {
  const lines = followLines([], before.split(' ').map(pair))
  // Index 1 exists even with one saved line, because the form is filled up to four.
  Object.entries(typed).forEach(([index, text]) => Object.assign(lines[Number(index)]!, pair(text)))
  const followed = followLines(lines, after.split(' ').map(pair))
  expect(followed.length).toBeGreaterThanOrEqual(4)
  expect(followed.filter(({ name }) => name).map(({ name, value }) => `${name}:${value}`).join(' ')).toBe(shown)
})
