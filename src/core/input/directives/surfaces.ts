// Whatever is mounted together is read together and then painted: reading and painting in turns
// would cost a layout for each element.

const panels = new Set<HTMLElement>()
const borders = new Set<HTMLElement>()

/** Gives the element the panel colour, or the page's where it stands on a panel. */
export function paintPanel(element: HTMLElement): void {
  schedule(panels, element)
}

/** Gives the element a border that shows on what is behind it. */
export function paintBorder(element: HTMLElement): void {
  schedule(borders, element)
}

function schedule(elements: Set<HTMLElement>, element: HTMLElement) {
  if (panels.size + borders.size === 0)
    queueMicrotask(paint)
  elements.add(element)
}

function paint() {
  const colours = new Map<Element, string>()
  const colourOf = (element: Element) => {
    const colour = colours.get(element) ?? getComputedStyle(element).backgroundColor
    colours.set(element, colour)
    return colour
  }
  const colourBehind = (element: Element) => {
    for (let ancestor = element.parentElement; ancestor; ancestor = ancestor.parentElement) {
      const colour = colourOf(ancestor)
      if (colour !== 'transparent' && colour !== 'rgba(0, 0, 0, 0)')
        return colour
    }
    return 'transparent'
  }

  const theme = getComputedStyle(document.documentElement)
  const panelColour = theme.getPropertyValue('--panel').trim()
  const pageColour = theme.getPropertyValue('--bg').trim()
  const styles: [HTMLElement, 'background' | 'borderColor', string][] = []

  // Inner elements are mounted first, but depend on the colour of the outer ones.
  for (const element of [...panels].reverse()) {
    const onPanel = colourBehind(element) === panelColour
    colours.set(element, onPanel ? pageColour : panelColour)
    styles.push([element, 'background', onPanel ? 'var(--bg)' : 'var(--panel)'])
  }
  for (const element of borders) {
    const own = colourOf(element)
    styles.push([element, 'borderColor', own === colourBehind(element) ? 'var(--divider)' : own])
  }
  for (const [element, property, value] of styles)
    element.style[property] = value
  panels.clear()
  borders.clear()
}
