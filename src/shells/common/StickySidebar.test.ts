/*
 * Checks that the spacer above the column shrinks along with the page.
 */
import { expect, it } from 'vitest'
import { StickySidebar } from './StickySidebar'

it('keeps no more room above the column than the page has, however long that was', () => {
  const container = document.createElement('div')
  container.append(document.createElement('section'))
  const lengthen = (height: number) => Object.defineProperty(container, 'clientHeight', { value: height, configurable: true })
  const sidebar = new StickySidebar(container)
  const room = () => Number.parseInt((container.firstElementChild as HTMLElement).style.marginTop) || 0

  lengthen(60_000)
  sidebar.reposition(50_000)
  // Turning back up at 50000 makes the spacer about that high, which 60000 has room for.
  sidebar.reposition(40_000)
  expect(room()).toBeGreaterThan(40_000)
  lengthen(2000)
  // Nothing has moved, but the height is looked at again.
  sidebar.reposition(40_000)
  expect(room()).toBe(2000)
})
