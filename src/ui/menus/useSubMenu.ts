import type { ShallowRef } from 'vue'
import type { MenuParent } from '@/core/popups/menuItem'
import { onBeforeUnmount, onMounted, shallowRef } from 'vue'

interface OpenSubMenu {
  parent: MenuParent
  /** the parent's entry */
  element: HTMLElement
  viaKeyboard: boolean
}

/** On its way to the sub-menu the pointer may cross other entries. */
const patience = 300

/** The sub-menu of a menu, of which one at most is open. */
export function useSubMenu(menu: Readonly<ShallowRef<{ checkHit: (event: Event) => boolean } | null>>) {
  const child = shallowRef<OpenSubMenu | null>(null)
  let timer: ReturnType<typeof setTimeout> | undefined

  const keepChild = () => clearTimeout(timer)

  function openChild(parent: MenuParent, element: HTMLElement, viaKeyboard: boolean) {
    keepChild()
    if (child.value?.parent !== parent || viaKeyboard)
      child.value = { parent, element, viaKeyboard }
  }

  function closeChild() {
    keepChild()
    child.value = null
  }

  function closeChildSoon() {
    keepChild()
    timer = setTimeout(closeChild, patience)
  }

  /** Escape in the sub-menu leads back to its entry. */
  function leaveChild() {
    child.value?.element.focus()
    closeChild()
  }

  function closeBeside(event: Event) {
    if (child.value && !child.value.element.contains(event.target as Node) && !menu.value?.checkHit(event))
      closeChild()
  }

  onMounted(() => document.addEventListener('pointerdown', closeBeside))
  onBeforeUnmount(() => {
    document.removeEventListener('pointerdown', closeBeside)
    keepChild()
  })

  return { child, openChild, keepChild, closeChildSoon, leaveChild }
}
