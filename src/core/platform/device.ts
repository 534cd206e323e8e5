import { isNativePlatform } from './platform'

/** The language that the device is set to, such as `en-US`. */
export async function getDeviceLanguage(): Promise<string> {
  if (!isNativePlatform)
    return navigator.language
  const { Device } = await import('@capacitor/device')
  return (await Device.getLanguageTag()).value
}
