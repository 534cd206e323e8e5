import type { Component } from 'vue'
import { defineAsyncComponent, defineComponent, h, provide, ref } from 'vue'
import { loadFurtherTexts } from '@/locales/i18n'
import OvLoading from '../display/OvLoading.vue'
import { retryPageKey } from '../surroundings'
import PageLoadError from './PageLoadError.vue'

const loaders = new WeakMap<Component, () => Promise<Component>>()

/** A page whose code is fetched when it is first shown, and with it the texts that a first screen goes without. */
export function lazyPage(loader: () => Promise<{ default: Component }>): Component {
  return firstPage(async () => (await Promise.all([loader(), loadFurtherTexts()]))[0])
}

/** One that people begin with: it waits for nothing but its own code. */
export function firstPage(loader: () => Promise<{ default: Component }>): Component {
  // A module that is asked for again comes only after the next frame, even if it is there.
  let loaded: Promise<Component> | undefined
  const load = () => loaded ??= loader().then(module => module.default, (error) => {
    loaded = undefined
    throw error
  })
  const content = defineAsyncComponent({
    loader: load,
    loadingComponent: OvLoading,
    errorComponent: PageLoadError,
    // The page shows its own loading and error views, whatever boundary stands around it.
    suspensible: false,
  })
  const page = defineComponent({
    inheritAttrs: false,
    setup(_, { attrs }) {
      const attempt = ref(0)
      provide(retryPageKey, () => attempt.value++)
      return () => h(content, { ...attrs, key: attempt.value })
    },
  })
  loaders.set(page, load)
  return page
}

/** Begins to fetch a page that will be shown in a moment. */
export function preloadPage(page: Component): void {
  loaders.get(page)?.().catch(() => {})
}
