import { isNativePlatform } from './platform'

export interface SharedContent {
  title?: string
  text?: string
  url?: string
}

/** Whether there is a system sheet through which people hand things to other apps. */
export function isShareAvailable(): boolean {
  return isNativePlatform || 'share' in navigator
}

/** Opens that sheet, and tells whether something was shared. Closing it without a choice is no failure. */
export async function shareContent(content: SharedContent): Promise<boolean> {
  try {
    if (isNativePlatform) {
      const { Share } = await import('@capacitor/share')
      await Share.share(content)
    }
    else {
      await navigator.share(content)
    }
    return true
  }
  catch (error) {
    console.error('Nothing was shared:', error)
    return false
  }
}
