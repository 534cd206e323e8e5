import type { Theme } from '@/core/theme/theme'
import { shallowRef } from 'vue'

export const loadBuiltinThemes = async () => (await import('./builtinThemes')).builtinThemes

/** The themes that come with the client: an empty list until they have loaded. */
export function getBuiltinThemesRef() {
  const themes = shallowRef<Theme[]>([])
  loadBuiltinThemes().then(loaded => themes.value = loaded, error => console.warn('The built-in themes could not be loaded:', error))
  return themes
}
