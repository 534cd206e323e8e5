/*
 * Stands between components and the shared ad service. A request for an ad first checks that ads
 * are wanted, then waits until the service is initialized, and only then hands over the container.
 * When the initialization fails, that is logged and flagged instead of thrown. The timeline
 * variant takes the same path with a fixed interval.
 */
import type { AdConfig } from './adConfig'
import { nextTick, onMounted, ref, shallowRef } from 'vue'
import { buildSettings } from '@/core/buildSettings'
import { $store } from '@/core/stores/preferences'
import { usualAd } from './adConfig'
import { webViewAdsService } from './WebViewAdsService'

/** Lets a screen ask for the network's ads. Those who want none get none. */
export function useWebViewAds({ autoInject, ...options }: Partial<AdConfig> & { autoInject?: boolean } = {}) {
  // Later spreads win: a width among the options replaces 320, which itself replaces that of the
  // usual ad.
  const config: AdConfig = { ...usualAd, width: 320, height: 250, ...options }
  const adContainer = shallowRef<HTMLElement | null>(null)
  /** They say whether the ad was handed to the network, not whether it shows. */
  const isLoaded = ref(false)
  const isError = ref(false)

  // Asked anew at each request, so a changed preference counts without mounting the screen again.
  const areWanted = () => $store.state.showAds && Boolean(buildSettings.adLoaderUrl)

  async function request(failure: string, ask: () => void) {
    try {
      await webViewAdsService.initialize(config)
      ask()
      isLoaded.value = true
    }
    catch (error) {
      console.error(failure, error)
      isError.value = true
    }
  }

  // The default is read at the call and not at setup, as the ref is null until something fills it.
  // An explicit null skips the default and ends in the warning.
  async function createAd(container = adContainer.value) {
    if (!areWanted())
      return
    if (container)
      await request('Failed to create WebView ad:', () => webViewAdsService.createAsyncAd(container, config))
    else
      console.warn('No container available for ad creation')
  }

  async function createSyncAd(container = adContainer.value) {
    if (areWanted() && container)
      await request('Failed to create sync WebView ad:', () => webViewAdsService.createInlineAd(container, config))
  }

  async function injectFeedAds(container: HTMLElement, every = 3) {
    if (areWanted())
      await request('Failed to inject feed ads:', () => webViewAdsService.injectFeedAds(container, config, every))
  }

  async function testIntegration() {
    const hasPassed = await webViewAdsService.testIntegration()
    console.info('WebView ads integration test:', hasPassed ? 'PASSED' : 'FAILED')
    return hasPassed
  }

  // Without a container at this moment nothing is requested; one that appears later needs its own
  // call of createAd.
  onMounted(async () => {
    if (autoInject && adContainer.value) {
      await nextTick()
      await createAd()
    }
  })

  return { isLoaded, isError, adContainer, createAd, createSyncAd, injectFeedAds, testIntegration, getWebViewInfo: () => webViewAdsService.getWebViewInfo(), config }
}

/** Ads between the items of a list. */
export function useTimelineAds(every = 3) {
  const { injectFeedAds, isLoaded, isError, testIntegration } = useWebViewAds()
  return { injectAdsIntoTimeline: (container: HTMLElement) => injectFeedAds(container, every), isLoaded, isError, testIntegration }
}
