/*
 * Turns two blur preferences into CSS variables on the root element, at once and again after each
 * change.
 */
import { watch } from 'vue'
import { deviceKind } from '../input/deviceKind'
import { $store } from '../stores/preferences'

/** Blurs what lies under bars and windows where the preferences want it. */
export function followAppearance(): void {
  const { useBlurEffect, useBlurEffectForModal } = $store.reactiveState
  const { style } = document.documentElement

  watch(useBlurEffectForModal, blur => style.setProperty('--modalBgFilter', blur ? 'blur(4px)' : 'none'), { immediate: true })
  // An inline `none` wins over the style sheets; removing it lets theirs count again. Smartphones
  // get `none` whatever the preference.
  watch(useBlurEffect, (blur) => {
    if (blur && deviceKind !== 'smartphone')
      style.removeProperty('--blur')
    else
      style.setProperty('--blur', 'none')
  }, { immediate: true })
}
