import type { NoteVisibility } from '@/core/api/vocabularies'
import { i18n } from '@/locales/i18n'

export const visibilityIcons: Record<NoteVisibility, string> = {
  public: 'ph-planet-bold',
  home: 'ph-house-bold',
  followers: 'ph-lock-open-bold',
  specified: 'ph-envelope-simple-open-bold',
}

export function visibilityDescription(visibility: NoteVisibility): string {
  return i18n.ts._visibility[`${visibility}Description`]
}
