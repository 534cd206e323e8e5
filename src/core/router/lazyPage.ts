import type { AsyncComponentLoader, Component } from 'vue'
import { defineAsyncComponent } from 'vue'
import PageLoadError from './PageLoadError.vue'
import PageLoading from './PageLoading.vue'

const loaders = new WeakMap<Component, AsyncComponentLoader>()
const failed = new WeakSet<Component>()

/** Whether the page's code couldn't be fetched the last time. */
export const hasFailedToLoad = (page: Component): boolean => failed.has(page)

/** A page whose code is fetched when it is first shown. */
export function lazyPage(loader: AsyncComponentLoader): Component {
  const page: Component = defineAsyncComponent({
    loader: () => loader().then((component) => {
      failed.delete(page)
      return component
    }, (error) => {
      failed.add(page)
      throw error
    }),
    loadingComponent: PageLoading,
    errorComponent: PageLoadError,
    // The page shows its own loading and error views, whatever boundary stands around it.
    suspensible: false,
  })
  loaders.set(page, loader)
  return page
}

/** Begins to fetch a page that will be shown in a moment. */
export function preloadPage(page: Component): void {
  loaders.get(page)?.().catch(() => {})
}
