import type { Component } from 'vue'
import { $i } from '@/core/account/account'
import { uiShell } from '@/core/client'
import { loadedAhead } from '@/core/firstScreen/loadedAhead'

/** A layout for signed-in people, with what stands in it at the start. */
interface Home {
  Layout: Component
  HomePage: Component
}

const homes = import.meta.glob<Home>('/src/shells/*/home.ts')
const homeOf = (shell?: string) => homes[`/src/shells/${shell}/home.ts`]

const loadHome = () => loadedAhead('home', homeOf(uiShell) ?? homeOf('universal')!)

/** The frame around every page. Only the one that is shown gets loaded. */
export async function loadLayout(): Promise<Component> {
  if (location.search === '?zen')
    return (await import('@/shells/zen/ZenLayout.vue')).default
  if ($i)
    return (await loadHome()).Layout
  return (await import('@/shells/visitor/VisitorLayout.vue')).default
}

/** The start page: that of the layout, or for a visitor what the instance is. */
export async function loadHomePage(): Promise<{ default: Component }> {
  return $i ? { default: (await loadHome()).HomePage } : import('@/shells/welcome/WelcomePage.vue')
}
