import katex from 'katex'

/** Draws TeX. Formulas come from other people: none may hold links or pictures, outgrow its note or hold up the page. */
export function drawFormula(formula: string, isBlock: boolean): Node {
  const place = document.createElement('span')
  try {
    katex.render(formula, place, {
      displayMode: isBlock,
      throwOnError: false,
      errorColor: 'var(--error)',
      trust: false,
      strict: 'ignore',
      maxSize: 20,
      maxExpand: 200,
    })
    if (isModest(place, isBlock))
      return place
  }
  catch {}
  place.textContent = formula
  return place
}

/** A few characters can stand for thousands of lines, and what is nested by the hundred crashes the browser. */
function isModest(drawn: Element, isBlock: boolean): boolean {
  return drawn.getElementsByTagName('*').length < 10_000
    && depthOf(drawn) < 300
    // A block scrolls; in a line, everything else would have to make room.
    && (isBlock || heightOf(drawn) < 20)
}

function depthOf(element: Element): number {
  return 1 + Math.max(0, ...Array.from(element.children, depthOf))
}

/** in the height of its letters */
function heightOf(drawn: Element): number {
  const struts = drawn.querySelectorAll<HTMLElement>('.katex-strut')
  return Math.max(0, ...Array.from(struts, ({ style }) => Number.parseFloat(style.height)))
}
