import { isNativePlatform } from './platform'

// The phone's launcher shows one of the icons that the app brings along. A browser has none to choose.

export async function canChangeAppIcon(): Promise<boolean> {
  if (!isNativePlatform)
    return false
  const { AppIcon } = await import('@capacitor-community/app-icon')
  return (await AppIcon.isSupported()).value
}

/** The chosen one; null while it's the app's usual icon. */
export async function currentAppIcon(): Promise<string | null> {
  if (!isNativePlatform)
    return null
  const { AppIcon } = await import('@capacitor-community/app-icon')
  return (await AppIcon.getName()).value
}

/** Android must be told which icons to take away. */
export async function changeAppIcon(name: string, disable: string[]): Promise<void> {
  if (!isNativePlatform)
    return
  const { AppIcon } = await import('@capacitor-community/app-icon')
  await AppIcon.change({ name, disable, suppressNotification: false })
}

export async function resetAppIcon(disable: string[]): Promise<void> {
  if (!isNativePlatform)
    return
  const { AppIcon } = await import('@capacitor-community/app-icon')
  await AppIcon.reset({ disable, suppressNotification: false })
}
