import type { InjectionKey } from 'vue'
import type { WidgetSettings } from './useWidgetPropsManager'
import type { WidgetName } from './widgets'
import type { WidgetInstance } from '@/core/stores/preferences'
import type { FormSchema } from '@/ui/form/formSchema'
import { inject, provide } from 'vue'
import { useWidgetPropsManager } from './useWidgetPropsManager'

/** Where a widget stands: the record that it shows, and who stores its settings. */
export interface WidgetPlace {
  props: { widget?: WidgetInstance }
  emit: (event: 'updateProps', data: Record<string, unknown>) => void
  /** Opens the settings of the widget, once it's there. */
  configure?: () => void
}

export const widgetPlace: InjectionKey<WidgetPlace> = Symbol('widgetPlace')
export const shownWidget: InjectionKey<{ name: WidgetName, settings: Record<string, unknown> }> = Symbol('shownWidget')

/**
 * What a widget is: its name and its settings, beside the component that calls this. `WidgetPanel` heeds the settings
 * `showHeader`, `transparent` and `height`; hidden ones have no field in the dialog, the widget changes and saves them.
 */
export function useWidget<const S extends FormSchema>(name: WidgetName, definition: S): {
  settings: WidgetSettings<S>
  save: () => void
  configure: () => void
} {
  // A page can show a widget without a place of its own: nothing is stored then.
  const place = inject(widgetPlace, () => ({ props: {}, emit: () => {} }), true)
  const { widgetProps: settings, save, configure } = useWidgetPropsManager(name, definition, place.props, place.emit)
  place.configure = configure
  provide(shownWidget, { name, settings })
  return { settings, save, configure }
}
