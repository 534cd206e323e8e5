import { isNativePlatform } from './platform'

/** A light tap that the hand feels; a browser has none. */
export async function lightImpact(): Promise<void> {
  if (!isNativePlatform)
    return
  const { Haptics, ImpactStyle } = await import('@capacitor/haptics')
  await Haptics.impact({ style: ImpactStyle.Light }).catch(() => {})
}

/** Shakes the phone, for milliseconds. Few browsers can. */
export async function vibrate(duration: number): Promise<void> {
  if (!isNativePlatform)
    return void navigator.vibrate?.(duration)
  const { Haptics } = await import('@capacitor/haptics')
  await Haptics.vibrate({ duration }).catch(() => {})
}
