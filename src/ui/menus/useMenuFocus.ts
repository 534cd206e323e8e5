import type { ShallowRef } from 'vue'
import { onBeforeUpdate, onMounted, onUpdated } from 'vue'
import { takeFocus } from '@/core/input/keepFocus'

/** Leads the keyboard through the entries of a menu. `begin` tells what has the focus when it opens. */
export function useMenuFocus(list: Readonly<ShallowRef<HTMLElement | null>>, begin: () => 'entry' | 'menu' | 'elsewhere') {
  onMounted(() => {
    const target = { entry: list.value!.querySelector<HTMLElement>(':scope > [tabindex]'), menu: list.value, elsewhere: null }[begin()]
    takeFocus(target, { preventScroll: true })
  })

  // An entry that arrives late takes the focus over from the sign that it is awaited.
  let focusedEntry = -1
  onBeforeUpdate(() => focusedEntry = [...list.value!.children].findIndex(entry => entry.contains(document.activeElement)))
  onUpdated(() => {
    // It may also have gone on into a sub-menu.
    if (focusedEntry >= 0 && document.activeElement === document.body)
      (list.value!.querySelector<HTMLElement>(`:scope > :nth-child(n + ${focusedEntry + 1})[tabindex]`) ?? list.value!).focus()
  })

  function moveFocus(step: 1 | -1) {
    const stops = [...list.value!.querySelectorAll<HTMLElement>(':scope > [tabindex]')]
    const current = stops.findIndex(stop => stop.contains(document.activeElement))
    const target = current >= 0 ? stops[current + step] : stops.at(step > 0 ? 0 : -1)
    target?.focus()
  }

  return { moveFocus }
}
