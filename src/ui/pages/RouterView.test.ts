/*
 * Checks that a lazily loaded page which arrives after a move to another route changes neither the
 * shown title nor the screen, and that it appears with its child once its route is opened again.
 */
import type { Component } from 'vue'
import { flushPromises, mount } from '@vue/test-utils'
import { beforeAll, expect, it } from 'vitest'
import { defineComponent, h } from 'vue'
import { declarePageMetadata, useShownPageMetadata } from '@/core/router/pageMetadata'
import { Router } from '@/core/router/Router'
import { routerKey } from '@/core/router/useRouter'
import { loadFurtherTexts, loadLanguage } from '@/locales/i18n'
import { lazyPage } from './lazyPage'
import RouterView from './RouterView.vue'

beforeAll(() => Promise.all([loadLanguage('en-US'), loadFurtherTexts()]))

function page(title: string, content?: Component) {
  return defineComponent(() => {
    declarePageMetadata({ title })
    return () => h('div', [title, content && h(content)])
  })
}

it('leaves title and screen to the shown page when another one arrives late', async () => {
  // The loader replaces this with its promise's resolve, so it must have run, through the mount at
  // /late/child, before the test lets the page arrive.
  let arrive = (_page: { default: Component }) => {}
  const router = new Router([
    { path: '/late', component: lazyPage(() => new Promise(resolve => arrive = resolve)), children: [{ path: '/child', component: page('child') }] },
    { path: '/plain', component: page('plain') },
  ], '/late/child')
  const layout = mount(defineComponent(() => {
    const metadata = useShownPageMetadata()
    return () => [h('h1', metadata.value?.title), h(RouterView)]
  }), { global: { provide: { [routerKey as symbol]: router } } })

  router.push('/plain')
  await flushPromises()
  arrive({ default: page('late', RouterView) })
  await flushPromises()
  // One "plain" is the metadata title in the h1, the other the text of the page's own div.
  expect(layout.text()).toBe('plainplain')

  router.push('/late/child')
  await flushPromises()
  // The first div is the outer page's, and its text includes the child in the nested RouterView.
  expect(layout.get('div').text()).toBe('latechild')
})
