import { openPopup } from '../popups/popupLayer'

// A page in a window of its own, above the others.

export function openPageWindow(path: string): void {
  openPopup('OvPageWindow', { initialPath: path }, {}, 'closed')
}

export function openModalPageWindow(path: string): void {
  openPopup('OvModalPageWindow', { initialPath: path }, {}, 'closed')
}
