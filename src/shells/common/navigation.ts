import type { Anchor } from '@/ui/overlays/modalPlacement'
import { computed } from 'vue'
import { $instance } from '@/core/instance/instanceMeta'
import { openPopup } from '@/core/popups/popupLayer'
import { $store } from '@/core/stores/preferences'
import { isOffered, navbarItems } from '@/settings/navbarItems'

// What the navigation of every layout is made of.

const { menu } = $store.reactiveState

/** What people chose for their menu, in their order. */
export const menuEntries = computed(() => menu.value
  .map(key => key === '-' ? 'divider' : Object.hasOwn(navbarItems, key) ? navbarItems[key]! : null)
  .filter(entry => entry === 'divider' || (entry !== null && isOffered(entry))))

/** Whether something new waits where only the launch pad leads. */
export const hasHiddenNews = computed(() => Object.entries(navbarItems).some(([key, item]) => !menu.value.includes(key) && item.indicated?.()))

export const instanceIcon = computed(() => $instance.iconUrl || $instance.faviconUrl || '/favicon.ico')

/** Without a `src`, the pad opens in the middle of the window. */
export function openLaunchPad(src: EventTarget | null, anchor?: Anchor): void {
  openPopup(() => import('./OvLaunchPad.vue'), { src: src as HTMLElement | null, anchor }, {}, 'closed')
}
