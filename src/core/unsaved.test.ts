import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import FormTextarea from '@/ui/form/FormTextarea.vue'
import { hasUnsaved, tellTaken } from './unsaved'

it.each([
  ['otters', { channel: { name: 'otters' } }, true],
  [' otters ', { name: 'otters' }, true],
  ['otter seal\nheron', { keywords: [['otter', 'seal'], ['heron']] }, true],
  ['otter seal\n/a b/', { mutedWords: [['otter', 'seal'], '/a b/'] }, true],
  ['otters', { name: 'otter' }, false],
  ['otter seal', { keywords: [['otter']] }, false],
])('counts %j as unsaved until it has been sent, in whatever form', async (text, sent, isSaved) => {
  const field = mount(FormTextarea, { props: { modelValue: '' } })
  expect(hasUnsaved()).toBe(false)
  await field.get('textarea').setValue(text)
  expect(hasUnsaved()).toBe(true)
  tellTaken(sent)
  expect(hasUnsaved()).toBe(!isSaved)
  await field.get('textarea').setValue(`${text}!`)
  expect(hasUnsaved()).toBe(true)
  field.unmount()
  expect(hasUnsaved()).toBe(false)
})
