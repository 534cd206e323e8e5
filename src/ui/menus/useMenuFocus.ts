import type { ShallowRef } from 'vue'
import { onMounted } from 'vue'
import { takeFocus } from '@/core/input/keepFocus'

/** Leads the keyboard through the entries of a menu. `begin` tells what has the focus when it opens. */
export function useMenuFocus(list: Readonly<ShallowRef<HTMLElement | null>>, begin: () => 'entry' | 'menu' | 'elsewhere') {
  onMounted(() => {
    const target = { entry: list.value!.querySelector<HTMLElement>(':scope > [tabindex]'), menu: list.value, elsewhere: null }[begin()]
    takeFocus(target, { preventScroll: true })
  })

  function moveFocus(step: 1 | -1) {
    const stops = [...list.value!.querySelectorAll<HTMLElement>(':scope > [tabindex]')]
    const current = stops.findIndex(stop => stop.contains(document.activeElement))
    const target = current >= 0 ? stops[current + step] : stops.at(step > 0 ? 0 : -1)
    target?.focus()
  }

  return { moveFocus }
}
