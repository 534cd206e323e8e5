import type { DirectiveBinding, ObjectDirective, Ref } from 'vue'
import { openPopup } from '@/core/popups/popupLayer'
import { plain } from '../../text/plain'
import { HoverPopup } from '../HoverPopup'
import { atFirstTouch } from '../pointerWatch'

const directions = ['left', 'right', 'top', 'bottom'] as const

type Modifier = typeof directions[number] | 'noDelay' | 'ofm'
type Text = string | null | undefined

const textAttribute = 'data-tooltip'
const modifiersAttribute = 'data-tooltip-modifiers'

const modifiersOf = (element: Element) => element.getAttribute(modifiersAttribute)?.split(' ') ?? []

class Tooltip extends HoverPopup {
  constructor(element: HTMLElement) {
    super(element, modifiersOf(element).includes('noDelay') ? 0 : 100)
  }

  protected open(showing: Ref<boolean>) {
    const text = this.element.getAttribute(textAttribute)
    if (!text)
      return
    const modifiers = modifiersOf(this.element)
    openPopup(modifiers.includes('ofm') ? 'OvMarkupTooltip' : 'OvTooltip', {
      showing,
      text,
      direction: directions.find(direction => modifiers.includes(direction)) ?? 'top',
      targetElement: this.element,
    }, {}, 'closed')
  }
}

const tooltips = new WeakMap<Node, Tooltip>()

function tooltipOf(element: HTMLElement): Tooltip {
  const tooltip = tooltips.get(element) ?? new Tooltip(element)
  tooltips.set(element, tooltip)
  return tooltip
}

atFirstTouch(textAttribute, tooltipOf)

// Whoever rests a finger on an element wants its tooltip, not its text.
document.addEventListener('selectstart', (event) => {
  for (let node = event.target as Node | null; node; node = node.parentNode) {
    if (tooltips.has(node))
      event.preventDefault()
  }
})

// Whoever goes from button to button with the keyboard wants to know what the icons mean, too.
document.addEventListener('keyup', ({ key }) => {
  const element = document.activeElement as HTMLElement | null
  if (key === 'Tab' && element?.hasAttribute(textAttribute))
    tooltipOf(element).enter()
})
document.addEventListener('focusout', ({ target }) => tooltips.get(target as Element)?.leave())

type Binding = DirectiveBinding<Text, Modifier, 'dialog'>

/**
 * A small text beside the element while the pointer rests on it, or once Tab has led there; with the argument `dialog`
 * a click shows it too. What is drawn without a template bears the attributes itself.
 */
export const vTooltip: ObjectDirective<HTMLElement, Text, Modifier, 'dialog'> = {
  mounted(element, binding) {
    mark(element, binding)
    if (binding.arg === 'dialog') {
      element.addEventListener('click', async (event) => {
        event.preventDefault()
        event.stopPropagation()
        const { showAlert } = await import('@/core/popups/dialogs')
        showAlert({ type: 'info', text: plain(element.getAttribute(textAttribute) ?? '') })
      })
    }
  },
  updated: mark,
  unmounted: element => tooltips.get(element)?.detach(),
}

function mark(element: HTMLElement, { value, modifiers }: Binding) {
  if (!value) {
    element.removeAttribute(textAttribute)
    return
  }
  element.setAttribute(textAttribute, value)
  element.setAttribute(modifiersAttribute, Object.keys(modifiers).join(' '))
}
