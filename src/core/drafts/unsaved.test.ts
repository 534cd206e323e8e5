/*
 * Mounts a text field in different nestings of dialog and form, types into it, and checks whether
 * the window counts that as unsaved. A form answers for its own text whether it stands inside the
 * dialog or around it.
 */
import type { VNode } from 'vue'
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { defineComponent, h } from 'vue'
import FormTextarea from '@/ui/form/FormTextarea.vue'
import { hasUnsaved, ownFields, useFieldsOfDialog } from './unsaved'

const field = () => h(FormTextarea, { modelValue: '' })
function dialogAround(content: () => VNode) {
  return defineComponent(() => {
    useFieldsOfDialog()
    return () => h('div', [content()])
  })
}
function formAround(content: () => VNode) {
  return defineComponent(() => {
    ownFields()
    return () => h('form', [content()])
  })
}

it.each([
  ['in a dialog', dialogAround(field), true],
  ['in a form within a dialog', dialogAround(() => h(formAround(field))), false],
  ['in the dialog that shows a form', formAround(() => h(dialogAround(field))), false],
  ['on a page', defineComponent(() => field), false],
])('asks for a text %s: %#', async (_, Around, isAsked) => {
  const wrapper = mount(Around)
  await wrapper.get('textarea').setValue('otters')
  expect(hasUnsaved()).toBe(isAsked)
  await wrapper.get('textarea').setValue('')
  expect(hasUnsaved()).toBe(false)
  // The map of held work is shared by all cases; unmounting ends the field's scope, which takes
  // its entry out.
  wrapper.unmount()
})
