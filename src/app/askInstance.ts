/*
 * Refreshes the instance's metadata first, as the version, push, ads and themes are all handled
 * after it; if that fails, none of them is touched.
 */
import { buildSettings } from '@/core/buildSettings'
import { firstContent } from '@/core/firstScreen/firstContent'
import { $instance, refreshInstanceMeta } from '@/core/instance/instanceMeta'
import { writeStored } from '@/core/storage'
import { adoptInstanceThemes } from '@/themes/chosenTheme'

/** Fetches what the instance says about itself, and does what depends on it. Nobody waits for it. */
export async function askInstance(): Promise<void> {
  try {
    await refreshInstanceMeta()
  }
  catch (error) {
    console.warn('The instance does not say what it is:', error)
    return
  }
  writeStored('v', $instance.version ?? '')
  // Not awaited: the themes below needn't wait for the first content, and a failure here ends in
  // its own warning without stopping the ads.
  firstContent
    .then(() => import('@/core/push/webPush'))
    .then(push => push.registerWebPush())
    .catch(error => console.warn('Push notifications could not be set up:', error))
  if (buildSettings.adLoaderUrl) {
    firstContent
      .then(() => import('@/ads/WebViewAdsService'))
      .then(ads => ads.initializeWebViewAds())
      .catch(error => console.warn('Failed to initialize WebView ads:', error))
  }
  await adoptInstanceThemes()
}
