import { watch } from 'vue'
import { applyTheme, isDeviceDarkMode } from '@/themes/applyTheme'
import { deviceKind } from '../input/deviceKind'
import { appLocalStorage } from '../storage'
import { ColdStore } from '../stores/ColdStore'
import { $store } from '../stores/preferences'

export function applyChosenTheme(): void {
  applyTheme(ColdStore.get($store.state.darkMode ? 'darkTheme' : 'lightTheme'))
}

/** Keeps colours and blur as the preferences and the device say. */
export function followAppearance(): void {
  const { darkMode, useBlurEffect, useBlurEffectForModal } = $store.reactiveState
  const { style } = document.documentElement

  // An update of the client drops the stored theme: it may be compiled in another way now.
  watch(darkMode, applyChosenTheme, { immediate: appLocalStorage.getItem('theme') === null })
  ColdStore.watch('darkTheme', theme => darkMode.value && applyTheme(theme))
  ColdStore.watch('lightTheme', theme => !darkMode.value && applyTheme(theme))

  const followDevice = () => {
    if (ColdStore.get('syncDeviceDarkMode'))
      $store.set('darkMode', isDeviceDarkMode())
  }
  followDevice()
  matchMedia('(prefers-color-scheme: dark)').addEventListener('change', followDevice)

  watch(useBlurEffectForModal, blur => style.setProperty('--modalBgFilter', blur ? 'blur(4px)' : 'none'), { immediate: true })
  watch(useBlurEffect, (blur) => {
    if (blur && deviceKind !== 'smartphone')
      style.removeProperty('--blur')
    else
      style.setProperty('--blur', 'none')
  }, { immediate: true })
}
