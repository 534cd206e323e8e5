import type { WidgetName } from './widgets'
import type { WidgetInstance } from '@/core/stores/preferences'
import type { FormSchema, FormValues } from '@/ui/form/formSchema'
import { onBeforeUnmount, onMounted, reactive, toRaw, watch } from 'vue'
import { deepCopy } from '@/core/deepCopy'
import { throttle } from '@/core/throttle'
import { i18n } from '@/locales/i18n'
import { askForm } from '@/ui/form/askForm'

/** How long further changes of a widget's settings wait for the next save. */
const savePeriod = 3000

export type WidgetSettings<S extends FormSchema> = { -readonly [K in keyof S]: FormValues<S>[K] }

/** The settings of one widget, for as long as it is shown: it changes them, and its host stores them. */
export function useWidgetPropsManager<S extends FormSchema>(
  name: WidgetName,
  definition: S,
  props: { widget?: WidgetInstance },
  emit: (event: 'updateProps', data: Record<string, unknown>) => void,
): { widgetProps: WidgetSettings<S>, save: () => void, configure: () => Promise<void> } {
  const widgetProps = reactive<Record<string, unknown>>(deepCopy(toRaw(props.widget)?.data ?? {}))

  watch(widgetProps, () => {
    for (const [key, field] of Object.entries(definition)) {
      // A stored null is a choice.
      if (widgetProps[key] === undefined)
        widgetProps[key] = field.default
    }
  }, { immediate: true, deep: true, flush: 'sync' })

  /** What the host has, as JSON. */
  let stored = JSON.stringify(props.widget?.data)
  const save = throttle(savePeriod, () => {
    const data = deepCopy(toRaw(widgetProps))
    stored = JSON.stringify(data)
    emit('updateProps', data)
  })
  // Another device may have changed them: kept as they were, they would be saved over the newer ones.
  watch(() => props.widget?.data, (data) => {
    const text = JSON.stringify(data)
    if (text === stored)
      return
    stored = text
    Object.assign(widgetProps, deepCopy(toRaw(data)))
  })

  // Once it's gone, nobody would hear it.
  onBeforeUnmount(save.flush)
  onMounted(() => window.addEventListener('pagehide', save.flush))
  onBeforeUnmount(() => window.removeEventListener('pagehide', save.flush))

  async function configure(): Promise<void> {
    const labels: Record<string, string | undefined> = i18n.ts._widgetOptions
    const current = Object.entries(definition).map(([key, field]) =>
      [key, { label: labels[key], ...field, default: widgetProps[key] }])
    const { canceled, result } = await askForm(i18n.ts._widgets[name], Object.fromEntries(current))
    if (canceled)
      return
    Object.assign(widgetProps, result)
    save()
  }

  return { widgetProps: widgetProps as WidgetSettings<S>, save, configure }
}
