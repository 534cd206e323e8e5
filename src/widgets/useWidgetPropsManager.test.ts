/*
 * Checks the life of a widget's settings: defaults, throttled saving, changes from outside and the
 * settings dialog. A bare component hosts the manager, since it relies on Vue's mount and unmount
 * hooks. Fake timers drive the throttle, and the dialog is a mock that answers as each test wants.
 */
import type { WidgetInstance } from '@/core/stores/preferences'
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { useWidgetPropsManager } from './useWidgetPropsManager'

const askForm = vi.hoisted(() => vi.fn())
vi.mock('@/ui/form/askForm', () => ({ askForm }))
vi.mock('@/locales/i18n', () => ({ i18n: { ts: { _widgets: {}, _widgetOptions: {} } } }))

const definition = {
  height: { type: 'number' as const, default: 300 },
  filter: { type: 'array' as const, hidden: true, default: ['a'] },
}

/**
 * Mounts a host with the given stored data. `saved` collects each emitted save in order, and the
 * host doesn't feed them back into the prop by itself.
 */
function show(data: Record<string, unknown>) {
  let manager!: ReturnType<typeof useWidgetPropsManager<typeof definition>>
  const widget: WidgetInstance = { name: 'memo', id: '1', data }
  const saved: unknown[] = []
  const wrapper = mount(defineComponent({
    props: { widget: { type: Object as () => WidgetInstance, required: true } },
    emits: ['updateProps'],
    setup(props, { emit }) {
      manager = useWidgetPropsManager('memo', definition, props, emit)
      return () => h('div')
    },
  }), { props: { widget, onUpdateProps: (settings: unknown) => saved.push(settings) } })
  return { ...manager, wrapper, saved }
}

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

it('gives defaults to what is absent, and keeps null', () => {
  const { widgetProps, saved } = show({ filter: null })
  expect(widgetProps).toEqual({ height: 300, filter: null })
  // A deleted setting gets its default back at once, because the watcher runs synchronously.
  Reflect.deleteProperty(widgetProps, 'height')
  expect(widgetProps.height).toBe(300)
  // Filling in defaults alone must not cause a save.
  expect(saved).toEqual([])
})

it('saves at most once in three seconds, and what still waits before it goes', () => {
  const { widgetProps, save, wrapper, saved } = show({})
  for (const height of [1, 2, 3]) {
    widgetProps.height = height
    save()
  }
  // The first save goes out at once; 2 and 3 wait, and only the latest of them follows.
  expect(saved).toMatchObject([{ height: 1 }])
  vi.advanceTimersByTime(3000)
  expect(saved).toMatchObject([{ height: 1 }, { height: 3 }])
  widgetProps.height = 4
  save()
  // 4 is still within the period that the save of 3 began, so unmounting has to flush it.
  wrapper.unmount()
  expect(saved).toMatchObject([{ height: 1 }, { height: 3 }, { height: 4 }])
})

it('takes what another device has stored, but not what comes back of its own saves', async () => {
  const { widgetProps, save, wrapper, saved } = show({ height: 1 })
  const store = (data: unknown) => wrapper.setProps({ widget: { name: 'memo', id: '1', data } as WidgetInstance })
  await store({ height: 2 })
  expect(widgetProps.height).toBe(2)
  for (const height of [3, 4]) {
    widgetProps.height = height
    save()
  }
  // The save of 3 comes back while 4 still waits. It equals what was last sent, so it must not
  // undo the 4.
  await store(saved[0])
  expect(widgetProps.height).toBe(4)
})

it('asks for its settings with their present values', async () => {
  const { configure, saved } = show({ height: 5 })
  askForm.mockResolvedValueOnce({ canceled: true })
  await configure()
  expect(saved).toEqual([])
  // The form's defaults are the present values, so 5 comes back as 6.
  askForm.mockImplementationOnce(async (title, form) => ({ result: { height: form.height.default + 1, filter: form.filter.default } }))
  await configure()
  expect(saved).toEqual([{ height: 6, filter: ['a'] }])
})
