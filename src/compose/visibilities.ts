/*
 * Maps each visibility to its icon class; Record demands an entry for each.
 */
import type { NoteVisibility } from '@/core/api/vocabularies'

export const visibilityIcons: Record<NoteVisibility, string> = {
  public: 'ph-planet-bold',
  home: 'ph-house-bold',
  followers: 'ph-lock-open-bold',
  specified: 'ph-envelope-simple-open-bold',
}
