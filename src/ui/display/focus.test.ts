/*
 * Checks on a small menu, rebuilt before each test, where the focus lands after moves between
 * siblings, and what counts as inside an element.
 */
import { beforeEach, expect, it } from 'vitest'
import { containsNode, focusNext, focusPrev } from './focus'

beforeEach(() => {
  document.body.innerHTML = '<div id="menu"><i id="first"></i><b id="a" tabindex="0"></b><b id="b"></b><b id="c" tabindex="-1"></b></div>'
})

const element = (id: string) => document.getElementById(id)!
const focused = () => document.activeElement?.id

it('moves the focus past siblings that cannot take it', () => {
  // `b` has no tab index and is passed over, while `-1` is enough for `c`.
  focusNext(element('a'))
  expect(focused()).toBe('c')
  focusNext(element('c'))
  expect(focused()).toBe('c')
  focusPrev(element('c'))
  expect(focused()).toBe('a')
})

it('passes from one group of rows to the next', () => {
  document.body.innerHTML = '<p role="presentation"><b id="a" tabindex="0"></b></p><p role="presentation"><b id="b" tabindex="0"></b></p>'
  // `a` has no sibling in its own group, so the search goes on at the first child of the next one.
  focusNext(element('a'))
  expect(focused()).toBe('b')
  focusPrev(element('b'))
  expect(focused()).toBe('a')
})

it('starts at the element itself when asked to', () => {
  // `first` has no tab index, so even a search that starts at it ends at `a`.
  focusNext(element('first'), true, false)
  expect(focused()).toBe('a')
  focusNext(element('a'), true)
  expect(focused()).toBe('a')
})

it('tells what lies inside an element', () => {
  expect(containsNode(element('menu'), element('b'))).toBe(true)
  expect(containsNode(element('b'), element('menu'))).toBe(false)
  expect(containsNode(element('b'), element('b'))).toBe(true)
  expect(containsNode(element('b'), element('b'), false)).toBe(false)
})
