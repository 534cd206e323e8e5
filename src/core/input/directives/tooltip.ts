import type { ObjectDirective, Ref } from 'vue'
import { openPopup } from '@/core/popups/popupLayer'
import { HoverPopup } from '../HoverPopup'

const directions = ['left', 'right', 'top', 'bottom'] as const

type Modifier = typeof directions[number] | 'noDelay' | 'ofm'
type Text = string | null | undefined

class Tooltip extends HoverPopup {
  constructor(element: HTMLElement, public text: Text, private readonly modifiers: Partial<Record<Modifier, boolean>>) {
    super(element, modifiers.noDelay ? 0 : 100)
  }

  protected open(showing: Ref<boolean>) {
    if (!this.text)
      return
    openPopup(() => import('@/ui/overlays/OvTooltip.vue'), {
      showing,
      text: this.text,
      asOfm: !!this.modifiers.ofm,
      direction: directions.find(direction => this.modifiers[direction]) ?? 'top',
      targetElement: this.element,
    }, {}, 'closed')
  }
}

const tooltips = new WeakMap<Node, Tooltip>()

// Whoever rests a finger on an element wants its tooltip, not its text.
document.addEventListener('selectstart', (event) => {
  for (let node = event.target as Node | null; node; node = node.parentNode) {
    if (tooltips.has(node))
      event.preventDefault()
  }
})

// Whoever goes from button to button with the keyboard wants to know what the icons mean, too.
document.addEventListener('keyup', ({ key }) => {
  if (key === 'Tab' && document.activeElement)
    tooltips.get(document.activeElement)?.enter()
})
document.addEventListener('focusout', ({ target }) => tooltips.get(target as Element)?.leave())

/** A small text beside the element while the pointer rests on it, or once Tab has led there; with the argument `dialog` a click shows it too. */
export const vTooltip: ObjectDirective<HTMLElement, Text, Modifier, 'dialog'> = {
  mounted(element, { value, modifiers, arg }) {
    const tooltip = new Tooltip(element, value, modifiers)
    tooltips.set(element, tooltip)
    if (arg === 'dialog') {
      element.addEventListener('click', async (event) => {
        event.preventDefault()
        event.stopPropagation()
        const { showAlert } = await import('@/core/popups/dialogs')
        showAlert({ type: 'info', text: tooltip.text ?? undefined })
      })
    }
  },
  updated(element, { value }) {
    tooltips.get(element)!.text = value
  },
  unmounted(element) {
    tooltips.get(element)?.detach()
  },
}
