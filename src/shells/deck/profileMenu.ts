/*
 * Lets people switch between the deck's profiles, begin one and delete the one shown. Switching
 * and beginning both end in `openDeckProfile`, which reloads the app.
 */
import type { MenuItem } from '@/core/popups/menuItem'
import { shallowRef } from 'vue'
import { askText, openPopupMenu, runWithWaitingDialog, showError } from '@/core/popups/dialogs'
import { askToLose } from '@/core/popups/mayLose'
import { plain } from '@/core/text/plain'
import { i18n } from '@/locales/i18n'
import { deleteDeckProfile, listDeckProfiles, openDeckProfile, profile } from './profile'

/**
 * Nothing is created on the server here: a new name is saved with its first change, and a known
 * one just opens that profile.
 */
async function beginProfile(): Promise<void> {
  const { result: name } = await askText({ title: i18n.ts._deck.profile })
  if (name)
    await openDeckProfile(name)
}

/** Opens at once; the other profiles join when they are there. */
export function openProfileMenu({ currentTarget }: Event): void {
  const current: MenuItem = { text: profile, active: true, action: () => {} }
  // The open menu follows this ref, which notices a new array but no push into the old one.
  const items = shallowRef<MenuItem[]>([current])
  openPopupMenu(items, currentTarget)
  listDeckProfiles().then((names) => {
    items.value = [
      current,
      ...names.filter(name => name !== profile).map(name => ({ text: name, action: () => openDeckProfile(name) })),
      null,
      { text: i18n.ts._deck.newProfile, icon: 'ph-plus-bold ph-lg', action: beginProfile },
    ]
  }).catch(showError)
}

export async function askToDeleteProfile(): Promise<void> {
  if (await askToLose({ type: 'warning', text: i18n.t('deleteAreYouSure', { x: plain(profile) }) }))
    await runWithWaitingDialog(deleteDeckProfile()).catch(() => {})
}
