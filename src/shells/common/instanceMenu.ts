import type { MenuItem } from '@/core/popups/menuItem'
import { $i } from '@/core/account/account'
import { buildSettings } from '@/core/buildSettings'
import { host } from '@/core/instance/address'
import { $instance } from '@/core/instance/instanceMeta'
import { openPopupMenu } from '@/core/popups/dialogs'
import { mainRouter } from '@/core/router/mainRouter'
import { i18n } from '@/locales/i18n'

let presses = 0
let lastPress = 0

/** Tells whether this press is the fifth of a quick series. */
function isFifth({ timeStamp }: Event): boolean {
  presses = timeStamp - lastPress < 2000 ? presses + 1 : 1
  lastPress = timeStamp
  return presses === 5
}

/** closes the menu, which may still be on its way at the fifth press */
let closing = new AbortController()

function openGame() {
  presses = 0
  closing.abort()
  closing = new AbortController()
  mainRouter.push('/pruffstack')
}

let icon: HTMLElement

/** The menu lies over the icon, and takes no press that follows at once: it counts all the same. */
function countAbove(event: PointerEvent) {
  if (!icon.contains(event.target as Element) && isAt(icon, event) && isFifth(event))
    openGame()
}

/** What the instance's icon offers. Five quick presses open the game. */
export async function openInstanceMenu(event: MouseEvent): Promise<void> {
  if (isFifth(event))
    return openGame()
  icon = event.currentTarget as HTMLElement
  // Once, though several presses may come before the menu.
  window.addEventListener('pointerup', countAbove, true)
  await openPopupMenu(instanceItems(), icon, { align: 'left', signal: closing.signal })
  window.removeEventListener('pointerup', countAbove, true)
}

function isAt(element: HTMLElement, { clientX, clientY }: MouseEvent): boolean {
  const { left, right, top, bottom } = element.getBoundingClientRect()
  return clientX >= left && clientX <= right && clientY >= top && clientY <= bottom
}

function instanceItems(): MenuItem[] {
  const help = [
    linkTo('/ofm-cheat-sheet', i18n.ts._ofm.cheatSheet, 'ph-code-bold ph-lg'),
    linkTo('/scratchpad', i18n.ts.scratchpad, 'ph-terminal-window-bold ph-lg'),
    linkTo('/api-console', i18n.ts.apiConsole, 'ph-terminal-window-bold ph-lg'),
    ...documentation(),
  ]

  return [
    { type: 'label', text: $instance.name ?? host },
    linkTo('/about', i18n.ts.instanceInfo, 'ph-info-bold ph-lg'),
    linkTo('/announcements', i18n.ts.announcements, 'ph-megaphone-simple-bold ph-lg', $i?.hasUnreadAnnouncement),
    null,
    { type: 'parent', text: i18n.ts.help, icon: 'ph-question-bold ph-lg', children: help },
    linkTo('/about-pruffo', i18n.ts.aboutPruffo),
  ]
}

function linkTo(to: string, text: string, icon?: string, indicate?: boolean): MenuItem {
  return { type: 'link', to, text, icon, indicate }
}

function documentation(): MenuItem[] {
  const address = buildSettings.documentationUrl
  return address
    ? [null, { text: i18n.ts.document, icon: 'ph-question-bold ph-lg', action: () => window.open(address, '_blank', 'noopener') }]
    : []
}
