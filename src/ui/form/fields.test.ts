/*
 * Mounts the form fields and checks what they report to their owner and what they show afterwards.
 * Most tests go through `mountField`, which plays an owner that accepts each value; others mount a
 * small parent of their own where a form, a template or a refusing owner matters. Time is faked,
 * so delays pass only when a test advances them. The menu module is replaced, and the select tests
 * read the items from the recorded call instead of from a drawn menu.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, h, nextTick, reactive, ref, toValue } from 'vue'
import { openPopupMenu } from '@/core/popups/dialogs'
import FormFields from './FormFields.vue'
import FormInput from './FormInput.vue'
import FormRadios from './FormRadios.vue'
import FormRange from './FormRange.vue'
import FormSelect from './FormSelect.vue'
import FormSuspense from './FormSuspense.vue'
import FormSwitch from './FormSwitch.vue'
import FormTextarea from './FormTextarea.vue'
import { useForm } from './useForm'

vi.mock('@/core/popups/dialogs', () => ({ openPopupMenu: vi.fn(async () => {}) }))

beforeEach(() => {
  vi.useFakeTimers()
})

/** A field with an owner who hands back what the field reports. */
function mountField(Field: any, value: unknown, props: object = {}, slots: object = {}) {
  const model = ref(value)
  const reported: unknown[] = []
  // The inner function is the render function: it reads `model.value`, so each report makes the
  // field render again with the new value.
  const wrapper = mount(defineComponent(() => () => h(Field, {
    ...props,
    'modelValue': model.value,
    'onUpdate:modelValue': (next: unknown) => {
      // Kept in order and with repeats, so tests can also see a report that changes nothing.
      reported.push(next)
      model.value = next
    },
  }, slots)), { attachTo: document.body })
  return { wrapper, model, reported }
}

it('sends numbers as numbers and leaves the digits alone while they are typed', async () => {
  const { wrapper, reported } = mountField(FormInput, 5, { type: 'number' })
  const input = wrapper.get('input')
  for (const text of ['1', '1.0', '1.05', ''])
    await input.setValue(text)
  // "1" and "1.0" are the same number and are both reported; an emptied field gives NaN, not zero
  // or null.
  expect(reported).toEqual([1, 1, 1.05, Number.NaN])
  // The owner hands back 1 here. Writing that into the input would eat the ".0", and nobody could
  // type 1.05.
  await input.setValue('1.0')
  expect(input.element.value).toBe('1.0')
})

it('waits a second after the last key, but not when the person goes on', async () => {
  const { wrapper, reported } = mountField(FormInput, '', { debounce: true })
  const input = wrapper.get('input')
  for (const text of ['a', 'am', 'amy'])
    await input.setValue(text)
  // The clock stands still during the three inputs, so this ends one millisecond short of the full
  // second.
  vi.advanceTimersByTime(999)
  expect(reported).toEqual([])
  vi.advanceTimersByTime(1)
  expect(reported).toEqual(['amy'])

  // From here on the clock isn't advanced: Enter, blur and unmounting each have to send the
  // waiting text at once.
  await input.setValue('amy@')
  await input.trigger('keydown', { code: 'Enter' })
  await input.setValue('amy@a')
  await input.trigger('blur')
  await input.setValue('amy@ab')
  wrapper.unmount()
  expect(reported).toEqual(['amy', 'amy@', 'amy@a', 'amy@ab'])
})

it('sends what was typed before its form goes out', async () => {
  // Holds what the owner knew at the moment of submitting; a report that came later would leave an
  // empty text here.
  const seen: string[] = []
  const value = ref('')
  const wrapper = mount(defineComponent(() => () => h('form', { onSubmit: () => seen.push(value.value) }, h(FormInput<string>, {
    'debounce': true,
    'modelValue': value.value,
    'onUpdate:modelValue': next => value.value = next,
  }))))
  await wrapper.get('input').setValue('amy@example.com')
  await wrapper.trigger('submit')
  expect(seen).toEqual(['amy@example.com'])
})

it.each([{}, { multiline: true }])('saves by its own button what has to be saved by hand (%j)', async (kind) => {
  const stored = reactive({ text: 'old' })
  const onChange = vi.fn()
  const wrapper = mount(defineComponent(() => {
    // `read` spreads the reactive object and so touches each of its fields, which lets the form
    // notice changes from outside.
    const { values } = useForm({ text: {} }, { read: () => ({ ...stored }), save: async changes => void Object.assign(stored, changes) })
    return () => h(FormFields as any, { values, onChange, fields: { text: { type: 'string', manualSave: true, ...kind } } })
  }))
  // A change from outside is no edit by the person, so it must not bring up the save button.
  stored.text = 'from outside'
  await nextTick()
  expect(wrapper.findAll('button')).toHaveLength(0)
  await wrapper.get('input, textarea').setValue('new')
  // Typing alone neither stores the text nor calls `onChange`; both wait for the button.
  expect([stored.text, onChange.mock.calls]).toEqual(['from outside', []])
  await wrapper.get('button').trigger('click')
  await flushPromises()
  // `onChange` gets the name of the field, not its value, and the button goes once the text is
  // stored.
  expect([stored.text, onChange.mock.calls, wrapper.findAll('button').length]).toEqual(['new', [['text']], 0])
})

it('tells of the main Enter only', async () => {
  const onEnter = vi.fn()
  const input = mountField(FormInput, '', { onEnter }).wrapper.get('input')
  await input.trigger('keydown', { code: 'NumpadEnter' })
  expect(onEnter).not.toHaveBeenCalled()
  await input.trigger('keydown', { code: 'Enter' })
  expect(onEnter).toHaveBeenCalledOnce()
})

// Class and style belong on the outermost element, or the layout would apply to the inner control
// alone. Other attributes, such as `title`, go to the control itself.
it.each([FormInput, FormTextarea, FormSelect])('stands as a whole where its page puts it', (Field) => {
  const { wrapper } = mountField(Field, '', { class: 'wide', style: 'flex: 1', title: 'Name' })
  expect(wrapper.attributes()).toMatchObject({ class: expect.stringContaining('wide'), style: expect.stringContaining('flex') })
  const { class: classes, style, title } = wrapper.get('input, textarea, select').attributes()
  expect([classes, style, title]).toEqual([expect.not.stringContaining('wide'), undefined, 'Name'])
})

const choices = defineComponent({
  components: { FormSelect, FormRadios },
  props: { kind: String },
  // `chosen` starts as the number 2 beside an option with a text value, so a field that turned
  // values into strings would be caught. `hidden` keeps one option out of the list.
  setup: () => ({ chosen: ref<unknown>(2), numbers: [1, 2], hidden: false }),
  template: `<component :is="kind" v-model="chosen">
    <option value="a">First</option>
    <option v-if="hidden" value="x">Hidden</option>
    <optgroup v-if="kind === 'FormSelect'" label="Numbers"><option v-for="n in numbers" :key="n" :value="n">Number {{ n }}</option></optgroup>
    <option v-for="n in numbers" v-else :key="n" :value="n">Number {{ n }}</option>
  </component>`,
})

it.each(['click', 'keydown'])('offers the options of a select in the client\'s own menu on %s', async (event) => {
  const wrapper = mount(choices, { props: { kind: 'FormSelect' } })
  await wrapper.get('select').trigger(event, { key: ' ' })
  // The menu may be handed a ref or a getter in place of a list; `toValue` takes either.
  const items = toValue(vi.mocked(openPopupMenu).mock.lastCall![0]) as any[]
  expect(items.map(({ type, text, active }) => [type, text, active])).toEqual([
    [undefined, 'First', false],
    ['label', 'Numbers', undefined],
    [undefined, 'Number 1', false],
    [undefined, 'Number 2', true],
  ])
  // The group's label takes a place in the list too: index 0 is "First", 1 the label, 2 "Number
  // 1".
  items[2].action()
  await nextTick()
  expect(wrapper.get('select').element.selectedOptions[0]!.text).toBe('Number 1')
  expect(wrapper.vm.chosen).toBe(1)
})

it('offers options that arrive while the list is open', async () => {
  const later = ref<string[]>([])
  const wrapper = mount(() => h(FormSelect, { modelValue: '' }, () => later.value.map(text => h('option', { value: text }, text))))
  await wrapper.get('select').trigger('keydown', { key: ' ' })
  const items = vi.mocked(openPopupMenu).mock.lastCall![0]
  expect(toValue(items)).toEqual([])
  later.value = ['Ocean']
  // The same argument is read again without waiting for a render, so the items must be worked out
  // when asked for, not copied on opening.
  expect(toValue(items)).toMatchObject([{ text: 'Ocean' }])
})

it('draws a radio for each option and tells numbers from texts', async () => {
  const wrapper = mount(choices, { props: { kind: 'FormRadios' } })
  const radios = wrapper.findAll('label')
  expect(radios.map(radio => [radio.text(), radio.get('input').element.checked])).toEqual([
    ['First', false],
    ['Number 1', false],
    ['Number 2', true],
  ])
  // The model moves from a number to a text, each with its own type.
  await radios[0]!.get('input').trigger('change')
  expect(wrapper.vm.chosen).toBe('a')
})

it('shows what a switch is given, not what was pressed', async () => {
  const onUpdate = vi.fn()
  const wrapper = mount(FormSwitch, { props: { 'modelValue': null, 'onUpdate:modelValue': onUpdate } })
  const box = wrapper.get('input')
  await box.setValue(true)
  await box.trigger('keydown', { key: 'Enter' })
  // The owner never hands a new value back, so the switch still stands at null and Enter asks for
  // true once more.
  expect(onUpdate.mock.calls).toEqual([[true], [true]])
  // The browser had ticked the box by itself; the field has to set it back to the value it was
  // given.
  expect(box.element.checked).toBe(false)
  await wrapper.setProps({ disabled: true })
  await box.trigger('keydown', { key: 'Enter' })
  expect(onUpdate).toHaveBeenCalledTimes(2)
})

// Ticks count both ends: 10 / 2 + 1 = 6. In the second row plain addition gives
// 0.15000000000000002, so the result must be rounded to the step. In the third the value is
// already at the top and stays 5.
it.each([
  { min: 0, max: 10, step: 2, value: 4, ticks: 6, up: 6, end: 10 },
  { min: 0, max: 1, step: 0.05, value: 0.1, ticks: 21, up: 0.15, end: 1 },
  { min: -5, max: 5, step: 1, value: 5, ticks: 11, up: 5, end: 5 },
])('moves a range from $min to $max by steps of $step', async ({ min, max, step, value, ticks, up, end }) => {
  const { wrapper, reported } = mountField(FormRange, value, { min, max, step, showTicks: true })
  const thumb = wrapper.get('[role=slider]')
  await thumb.trigger('keydown', { key: 'ArrowUp' })
  await thumb.trigger('keydown', { key: 'End' })
  // Both keys report, even in the row where neither changes the value.
  expect(reported).toEqual([up, end])
  expect(wrapper.findAll('.tick')).toHaveLength(ticks)
})

it('shows the newest promise, whichever settles last', async () => {
  // Collects the resolvers in the order of asking, so the test can settle the second promise
  // before the first.
  const settle: ((text: string) => void)[] = []
  const ask = () => new Promise<string>(resolve => settle.push(resolve))
  const wrapper = mount(FormSuspense<string>, {
    props: { p: () => ask() },
    slots: { default: ({ result }: { result: string }) => result },
    global: { stubs: { transition: true } },
  })
  // A new function as `p` makes the component ask again while the first promise is still open.
  await wrapper.setProps({ p: () => ask() })
  settle[1]!('new')
  await nextTick()
  // The outdated answer arrives last; the ticks after it give it time to show up wrongly.
  settle[0]!('old')
  await nextTick()
  await nextTick()
  expect(wrapper.text()).toBe('new')
})
