import { expect, it } from 'vitest'
import { StickySidebar } from './StickySidebar'

it('keeps no room above the column once the page is back at its top, which may be shorter by then', () => {
  const container = document.createElement('div')
  container.append(document.createElement('section'))
  const sidebar = new StickySidebar(container)
  const room = () => Number.parseInt((container.firstElementChild as HTMLElement).style.marginTop) || 0

  sidebar.reposition(50_000)
  sidebar.reposition(40_000)
  expect(room()).toBeGreaterThan(40_000)
  sidebar.reposition(0)
  expect(room()).toBe(0)
})
