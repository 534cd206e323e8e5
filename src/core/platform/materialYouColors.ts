/*
 * Reads the phone's system colours through a native plugin, whose bridge code is imported on the
 * first question. Off Android, `hasSystemColors` answers false without loading any of it, while
 * `getSystemColors` asks the plugin in any case.
 */
import { platformName } from './platform'

interface MaterialYouColorsPlugin {
  isSupported: () => Promise<{ supported: boolean }>
  /** Colour texts by role, such as `on-primary`. */
  getSystemColors: (options: { darkMode: boolean }) => Promise<{ colors?: Record<string, string> }>
}

let plugin: MaterialYouColorsPlugin | undefined

async function ask<K extends keyof MaterialYouColorsPlugin>(method: K, ...options: Parameters<MaterialYouColorsPlugin[K]>) {
  const { registerPlugin } = await import('@capacitor/core')
  plugin ??= registerPlugin<MaterialYouColorsPlugin>('MaterialYouColors')
  return (plugin[method] as (...options: unknown[]) => ReturnType<MaterialYouColorsPlugin[K]>)(...options)
}

/** Whether the phone derives colours from its wallpaper, and tells them. */
export const hasSystemColors = async () => platformName === 'android' && (await ask('isSupported')).supported

/**
 * An answer without colours becomes an empty record, so callers can look up a role straight away.
 */
export const getSystemColors = async (darkMode: boolean) => (await ask('getSystemColors', { darkMode })).colors ?? {}
