import { watch } from 'vue'
import { deviceKind } from '@/core/input/deviceKind'
import { $store } from '@/core/stores/preferences'

/** Blurs what lies behind translucent surfaces as the preferences say, which costs a phone too much. */
export function followBlurPreferences(): void {
  const { useBlurEffect, useBlurEffectForModal } = $store.reactiveState
  const { style, classList } = document.documentElement

  watch(useBlurEffectForModal, blur => style.setProperty('--modalBgFilter', blur ? 'blur(4px)' : 'none'), { immediate: true })
  watch(useBlurEffect, blur => classList.toggle('_unblurred_', !blur || deviceKind === 'smartphone'), { immediate: true })
}
