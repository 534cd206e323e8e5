/*
 * Checks what `parseAnswer` makes of hostile and of ordinary JSON: keys that would mislead Vue or
 * break conversion to text are dropped, names are cut and lose characters that turn the reading
 * direction, and other texts pass unchanged.
 */
import { mount } from '@vue/test-utils'
import { describe, expect, it } from 'vitest'
import { h } from 'vue'
import { parseAnswer } from './parseAnswer'

it.each(['__v_isVNode', '\\u005f_v_isVNode', '__v_is\\u0056Node'])('no answer is drawn as an element: %s', (mark) => {
  const { name } = parseAnswer(`{"name":{"${mark}":true,"type":"img","props":{"onerror":"attack()"},"shapeFlag":1}}`)
  expect(mount(() => h('b', [name])).find('img').exists()).toBe(false)
})

it('what should be a text can always be made one', () => {
  // Were the two numbers kept, neither method could be called and `new Date` would throw. Without
  // them the inherited methods serve, and the date is merely invalid.
  const { createdAt } = parseAnswer('{"createdAt":{"toString":1,"valueOf":1}}')
  expect(new Date(createdAt).getTime()).toBeNaN()
})

describe('names', () => {
  // The limit is 300 UTF-16 units. In the last case `x` and 149 emojis take 1 + 2 × 149 = 299; the
  // next emoji would be split at 300, so it is left out whole.
  it.each([
    ['as people write them', 'Amy 🌿 سلام\u200F'],
    ['that turn the reading direction', 'invoice\u202Efdp.exe', 'invoicefdp.exe'],
    ['that are longer than any line', 'word '.repeat(1000), `${'word '.repeat(60)}…`],
    ['that hide their length', '"'.repeat(1000), `${'"'.repeat(300)}…`],
    ['cut within an emoji', `x${'🌿'.repeat(200)}`, `x${'🌿'.repeat(149)}…`],
  ])('%s', (_, name, shown = name) => {
    expect(parseAnswer(JSON.stringify([{ name }]))).toEqual([{ name: shown }])
  })

  it('in other letters', () => {
    // Here the character arrives as an escape, whereas `JSON.stringify` above writes it literally.
    expect(parseAnswer('{"name":"invoice\\u202efdp.exe"}').name).toBe('invoicefdp.exe')
  })
})

it('what is people\'s own stays whole, and can still do nothing', () => {
  const name = 'word '.repeat(1000)
  // `isOwn` spares the long name but not `toString`, which is dropped all the same.
  expect(parseAnswer(JSON.stringify({ name, toString: 1 }), { isOwn: true })).toEqual({ name })
})

it('texts stay as they are', () => {
  const text = `__v_isVNode \u202E${'word '.repeat(1000)}`
  expect(parseAnswer(JSON.stringify({ text }))).toEqual({ text })
})
