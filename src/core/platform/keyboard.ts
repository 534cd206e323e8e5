import { isNativePlatform, platformName } from './platform'

/** Follows the phone's on-screen keyboard, which covers the page. For the phone app only. */
export async function watchKeyboard(handlers: { show: (height: number) => void, hide: () => void }): Promise<void> {
  const { Keyboard } = await import('@capacitor/keyboard')
  await Keyboard.addListener('keyboardWillShow', ({ keyboardHeight }) => handlers.show(keyboardHeight))
  await Keyboard.addListener('keyboardWillHide', handlers.hide)
  if (platformName === 'ios') {
    await Keyboard.setAccessoryBarVisible({ isVisible: true })
    await Keyboard.setScroll({ isDisabled: false })
  }
}

/** Makes the whole page shrink for the keyboard, so that a form in the middle of the screen stays in sight. */
export async function resizePageForKeyboard(): Promise<void> {
  if (!isNativePlatform)
    return
  const { Keyboard, KeyboardResize } = await import('@capacitor/keyboard')
  await Keyboard.setResizeMode({ mode: KeyboardResize.Native })
}

/** Shows, hides or forgets the keyboard; nothing in a browser. */
export async function controlKeyboard(order: 'show' | 'hide' | 'removeAllListeners'): Promise<void> {
  if (!isNativePlatform)
    return
  const { Keyboard } = await import('@capacitor/keyboard')
  await Keyboard[order]()
}
