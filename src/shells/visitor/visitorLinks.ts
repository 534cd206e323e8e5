/*
 * Supplies the links that visitors are offered, split into the main ones and those that the drawer
 * adds.
 */
import { i18n } from '@/locales/i18n'

interface VisitorLink {
  text: string
  icon: string
  to: string
}

/** The parts of the instance that are open to visitors. */
export function visitorLinks(): VisitorLink[] {
  // Built with each call, so the texts are read from `i18n` then and not on import.
  return [
    { text: i18n.ts.home, icon: 'ph-house-bold ph-lg', to: '/' },
    { text: i18n.ts.explore, icon: 'ph-hash-bold ph-lg', to: '/explore' },
    { text: i18n.ts.channel, icon: 'ph-television-bold ph-lg', to: '/channels' },
    { text: i18n.ts.pages, icon: 'ph-file-text-bold ph-lg', to: '/pages' },
    { text: i18n.ts.gallery, icon: 'ph-image-square-bold ph-lg', to: '/gallery' },
  ]
}

/** What the drawer offers besides. */
export function furtherVisitorLinks(): VisitorLink[] {
  // None of these repeats one from `visitorLinks`, so both lists can be shown together.
  return [
    { text: i18n.ts.announcements, icon: 'ph-megaphone-simple-bold ph-lg', to: '/announcements' },
    { text: i18n.ts.instanceInfo, icon: 'ph-info-bold ph-lg', to: '/about' },
  ]
}
