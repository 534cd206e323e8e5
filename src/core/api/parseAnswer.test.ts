import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { h } from 'vue'
import { parseAnswer } from './parseAnswer'

it.each(['__v_isVNode', '\\u005f_v_isVNode', '__v_is\\u0056Node'])('no answer is drawn as an element: %s', (mark) => {
  const { name } = parseAnswer(`{"name":{"${mark}":true,"type":"img","props":{"onerror":"attack()"},"shapeFlag":1}}`)
  expect(mount(() => h('b', [name])).find('img').exists()).toBe(false)
})

it('texts stay as they are', () => {
  expect(parseAnswer('{"text":"__v_isVNode \\u0041"}')).toEqual({ text: '__v_isVNode A' })
})
