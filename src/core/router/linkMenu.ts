/*
 * Builds the menu for a link within the app and hands it to openContextMenu with the mouse event.
 * The path goes unchanged to the page window, the router and the new tab; only the copied link
 * gets instanceUrl in front.
 */
import type { Router } from './Router'
import { i18n } from '@/locales/i18n'
import { instanceUrl } from '../instance/address'
import { openContextMenu } from '../popups/dialogs'
import { copyTextToClipboard } from '../text/clipboard'
import { openPageWindow } from './pageWindows'

/** What a right click on one of the app's links offers. */
export function openLinkMenu(path: string, router: Router, event: MouseEvent): void {
  // With noopener, the new tab gets no window.opener through which to reach this one.
  openContextMenu([
    { type: 'label', text: path },
    { icon: 'ph-browser-bold ph-lg', text: i18n.ts.openInWindow, action: () => openPageWindow(path) },
    { icon: 'ph-arrows-out-simple-bold ph-lg', text: i18n.ts.showInPage, action: () => router.push(path, 'forcePage') },
    null,
    { icon: 'ph-arrow-square-out-bold ph-lg', text: i18n.ts.openInNewTab, action: () => void window.open(path, '_blank', 'noopener') },
    { icon: 'ph-link-simple-bold ph-lg', text: i18n.ts.copyLink, action: () => void copyTextToClipboard(instanceUrl + path) },
  ], event)
}
