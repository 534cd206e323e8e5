import type { MenuItem } from '@/core/popups/menuItem'
import { $i } from '@/core/account/account'
import { buildSettings } from '@/core/buildSettings'
import { host } from '@/core/instance/address'
import { $instance } from '@/core/instance/instanceMeta'
import { openPopupMenu } from '@/core/popups/dialogs'
import { leadsSomewhere } from '@/core/router/leadsSomewhere'
import { mainRouter } from '@/core/router/mainRouter'
import { i18n } from '@/locales/i18n'

let clicks = 0
let timer: ReturnType<typeof setTimeout> | undefined

/** What the instance's icon offers. Five quick clicks open the game. */
export function openInstanceMenu(event: MouseEvent): void {
  clicks++
  clearTimeout(timer)
  timer = setTimeout(() => clicks = 0, 2000)
  if (clicks === 5) {
    clicks = 0
    clearTimeout(timer)
    if (leadsSomewhere('/pruffstack'))
      return mainRouter.push('/pruffstack')
  }

  const help = [
    linkTo('/ofm-cheat-sheet', i18n.ts._ofm.cheatSheet, 'ph-code-bold ph-lg'),
    linkTo('/scratchpad', i18n.ts.scratchpad, 'ph-terminal-window-bold ph-lg'),
    linkTo('/api-console', 'API Console', 'ph-terminal-window-bold ph-lg'),
    ...documentation(),
  ].filter(item => item !== undefined)

  openPopupMenu([
    { type: 'label', text: $instance.name ?? host },
    linkTo('/about', i18n.ts.instanceInfo, 'ph-info-bold ph-lg'),
    linkTo('/announcements', i18n.ts.announcements, 'ph-megaphone-simple-bold ph-lg', $i?.hasUnreadAnnouncement),
    ...help.length ? [null, { type: 'parent', text: i18n.ts.help, icon: 'ph-question-bold ph-lg', children: help } as const] : [],
    linkTo('/about-pruffo', i18n.ts.aboutPruffo),
  ], event.currentTarget, { align: 'left' })
}

function linkTo(to: string, text: string, icon?: string, indicate?: boolean): MenuItem {
  return leadsSomewhere(to) ? { type: 'link', to, text, icon, indicate } : undefined
}

function documentation(): MenuItem[] {
  const address = buildSettings.documentationUrl
  return address
    ? [null, { text: i18n.ts.document, icon: 'ph-question-bold ph-lg', action: () => window.open(address, '_blank', 'noopener') }]
    : []
}
