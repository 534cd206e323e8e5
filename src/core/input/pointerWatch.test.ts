/*
 * Sends pointer events to small pages and compares what the watchers report, in a list that
 * `splice(0)` empties between steps. The first test nests two watched elements, the second sets up
 * watchers only on first contact.
 */
import { expect, it } from 'vitest'
import { atFirstTouch, watchPointer } from './pointerWatch'

it('tells an element when the pointer comes, moves within, clicks and goes', () => {
  document.body.innerHTML = '<div><a><b></b></a></div><p></p>'
  const find = (selector: string) => document.querySelector(selector)!
  const heard: string[] = []
  const listen = (name: string, selector: string) => watchPointer(find(selector), {
    enter: () => heard.push(`${name} in`),
    leave: () => heard.push(`${name} out`),
    click: () => heard.push(`${name} click`),
  })
  const point = (selector: string) => find(selector).dispatchEvent(new PointerEvent('pointerover', { bubbles: true }))
  listen('outer', 'div')
  const stop = listen('inner', 'a')

  point('a')
  point('b')
  find('b').dispatchEvent(new MouseEvent('click', { bubbles: true }))
  // Going on from `a` to `b` stays within both, so neither enters again. Sorted, as the order
  // between the two doesn't matter here.
  expect(heard.splice(0).sort()).toEqual(['inner click', 'inner in', 'outer click', 'outer in'])

  point('div')
  expect(heard.splice(0)).toEqual(['inner out'])
  point('a')
  // Stopped while the pointer is inside: the inner one must not even hear it leave.
  stop()
  find('a').dispatchEvent(new PointerEvent('pointerout', { bubbles: true, relatedTarget: null }))
  expect(heard).toEqual(['inner in', 'outer out'])
})

it('prepares an element for the pointer that first comes to it, once', () => {
  document.body.innerHTML = '<p data-tip></p><p data-tip></p>'
  const [near, far] = document.querySelectorAll('p')
  const heard: string[] = []
  atFirstTouch('data-tip', element => void watchPointer(element, {
    enter: () => heard.push(element === near ? 'near' : 'far'),
    leave: () => {},
    click: () => {},
  }))
  // The body in between makes the second visit a new one. Preparing the element twice would give a
  // third `near`.
  for (const target of [near!, document.body, near!])
    target.dispatchEvent(new PointerEvent('pointerover', { bubbles: true }))
  expect(heard).toEqual(['near', 'near'])
  far!.dispatchEvent(new PointerEvent('pointerover', { bubbles: true }))
  expect(heard).toEqual(['near', 'near', 'far'])
})
