import { reloadApp } from '@/core/client'
import { askToLose } from '@/core/popups/mayLose'
import { i18n } from '@/locales/i18n'

/** For settings that are read when the client starts. */
export async function askForReload(): Promise<void> {
  if (await askToLose({ type: 'info', text: i18n.ts.reloadToApplySetting }))
    reloadApp()
}
