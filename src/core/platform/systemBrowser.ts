import { isNativePlatform } from './platform'

/** Opens a web address outside the app. */
export async function openInSystemBrowser(url: string): Promise<void> {
  if (!isNativePlatform) {
    window.open(url, '_blank', 'noopener')
    return
  }
  const { Browser } = await import('@capacitor/browser')
  await Browser.open({ url })
}
