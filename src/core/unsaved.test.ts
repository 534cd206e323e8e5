/*
 * Drives the window's list of unsaved work through a mounted text field: typing makes it count, a
 * record that was taken can settle it, and unmounting removes it.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import FormTextarea from '@/ui/form/FormTextarea.vue'
import { hasUnsaved, tellTaken } from './unsaved'

// `tellTaken` gathers the trimmed values at any depth of the record, so a text may be found whole
// or as its lines and words. In the last row "seal" was never sent, and the text stays unsaved.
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
  // Only the text that was sent is settled, not what is typed afterwards.
  await field.get('textarea').setValue(`${text}!`)
  expect(hasUnsaved()).toBe(true)
  // The list is shared by the whole window: a field left mounted would break the first check of
  // the next row.
  field.unmount()
  expect(hasUnsaved()).toBe(false)
})

it.each([false, true])('forgets a text that was put back, though a draft of it was kept (saved by hand: %j)', async (manualSave) => {
  const field = mount(FormTextarea, { props: { modelValue: 'otters', manualSave } })
  await field.get('textarea').setValue('otters!')
  // What was taken last is now "otters!", yet going back to the field's original value must count
  // as saved, too.
  tellTaken({ draft: 'otters!' })
  await field.get('textarea').setValue('otters')
  expect(hasUnsaved()).toBe(false)
  expect(field.find('button').exists()).toBe(false)
  field.unmount()
})
