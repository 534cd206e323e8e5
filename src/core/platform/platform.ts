export type PlatformName = 'ios' | 'android' | 'web'

interface PhoneBridge {
  androidBridge?: object
  webkit?: { messageHandlers?: { bridge?: object } }
}

/**
 * Where the client runs: in the phone app's web view, which puts its bridge into the page before any script runs,
 * or in a browser. Only the files of this folder talk to the phone, and load what they need for it on demand.
 */
export const platformName = findPlatform(globalThis as PhoneBridge)
export const isNativePlatform = platformName !== 'web'

function findPlatform(page: PhoneBridge): PlatformName {
  if (page.androidBridge)
    return 'android'
  return page.webkit?.messageHandlers?.bridge ? 'ios' : 'web'
}
