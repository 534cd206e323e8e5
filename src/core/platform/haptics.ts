import { isNativePlatform } from './platform'

/** A light tap that the hand feels; a browser has none. */
export async function lightImpact(): Promise<void> {
  if (!isNativePlatform)
    return
  const { Haptics, ImpactStyle } = await import('@capacitor/haptics')
  await Haptics.impact({ style: ImpactStyle.Light }).catch(() => {})
}
