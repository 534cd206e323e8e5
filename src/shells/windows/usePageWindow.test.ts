/*
 * Walks a page window's history through push, replace and back, inside a mounted component because
 * `provide` belongs in a setup.
 */
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { defineComponent } from 'vue'
import { usePageWindow } from './usePageWindow'

vi.mock('@/core/router/mainRouter', () => ({ mainRouter: { routes: ['/pages/new', '/pages/edit/1', '/pages'].map(path => ({ path, component: {} })) } }))

it('leads back to what people have left, page by page', () => {
  let pages!: ReturnType<typeof usePageWindow>
  mount(defineComponent(() => {
    pages = usePageWindow('/pages', () => null, () => {})
    return () => null
  }))
  const { router, canGoBack, back } = pages
  router.push('/pages/new')
  // Takes the place of '/pages/new' instead of adding to it, so the next push makes three places
  // and two steps back reach the first.
  router.replace('/pages/edit/1')
  router.push('/pages')
  back()
  expect(router.getCurrentPath()).toBe('/pages/edit/1')
  back()
  expect([router.getCurrentPath(), canGoBack.value]).toEqual(['/pages', false])
})
