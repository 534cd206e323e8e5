import type { Component } from 'vue'
import { defineAsyncComponent } from 'vue'
import { loadFurtherTexts } from '@/locales/i18n'
import OvLoading from '../display/OvLoading.vue'
import PageLoadError from './PageLoadError.vue'

/** How often the browser has brought the client back as it was left, with its requests broken off. */
let returns = 0
window.addEventListener('pageshow', ({ persisted }) => persisted && returns++)

class PageCode {
  hasFailed = false
  private loaded?: Promise<Component>

  constructor(private readonly loader: () => Promise<{ default: Component }>) {}

  // A module that is asked for again comes only after the next frame, even if it is there.
  load = (): Promise<Component> => {
    const before = returns
    return this.loaded ??= this.loader().then((module) => {
      this.hasFailed = false
      return module.default
    }, (error) => {
      this.loaded = undefined
      if (returns > before)
        return this.load()
      this.hasFailed = true
      throw error
    })
  }
}

const codeOf = new WeakMap<Component, PageCode>()

/** Whether the page's code couldn't be fetched the last time. */
export const hasFailedToLoad = (page: Component): boolean => codeOf.get(page)?.hasFailed ?? false

/** A page whose code is fetched when it is first shown, and with it the texts that a first screen goes without. */
export function lazyPage(loader: () => Promise<{ default: Component }>): Component {
  return firstPage(async () => (await Promise.all([loader(), loadFurtherTexts()]))[0])
}

/** One that people begin with: it waits for nothing but its own code. */
export function firstPage(loader: () => Promise<{ default: Component }>): Component {
  const code = new PageCode(loader)
  const page = defineAsyncComponent({
    loader: code.load,
    loadingComponent: OvLoading,
    errorComponent: PageLoadError,
    // The page shows its own loading and error views, whatever boundary stands around it.
    suspensible: false,
  })
  codeOf.set(page, code)
  return page
}

/** Begins to fetch a page that will be shown in a moment. */
export function preloadPage(page: Component): void {
  codeOf.get(page)?.load().catch(() => {})
}
