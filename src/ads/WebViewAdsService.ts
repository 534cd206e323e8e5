import type { AdConfig } from './adConfig'
import { buildSettings } from '@/core/buildSettings'
import { isNativePlatform, platformName } from '@/core/platform/platform'
import { usualAd } from './adConfig'
import { legacyAd, responsiveAd, tryLoader } from './adFrame'
import { adMark, insertBetween } from './adsInLists'

/** The client's connection to the ad network. Ads that are asked for before it stands wait in a queue. */
export class WebViewAdsService {
  static instance?: WebViewAdsService

  isInitialized = false
  readonly adQueue: (() => void)[] = []

  static getInstance(): WebViewAdsService {
    return this.instance ??= new WebViewAdsService()
  }

  /** Never rejects: without the network, ads go on waiting, and the next call tries again. */
  async initialize({ adClient }: AdConfig): Promise<void> {
    if (this.isInitialized)
      return
    try {
      await this.loadAdSenseScript(adClient)
      this.configureMobileWebView()
      this.isInitialized = true
      this.processAdQueue()
      console.info('WebView Ads Service initialized')
    }
    catch (error) {
      console.error('Failed to initialize WebView Ads Service:', error)
    }
  }

  async loadAdSenseScript(adClient: string): Promise<void> {
    if (!buildSettings.adLoaderUrl)
      throw new Error('No ad network is set up')
    await tryLoader(adClient)
  }

  configureMobileWebView(): void {
    if (isNativePlatform)
      console.info(platformName === 'android' ? 'Android WebView configured for ads' : 'iOS WKWebView configured for ads')
  }

  /** An ad of a fixed size, at the end of the container. */
  createInlineAd(container: HTMLElement, config: AdConfig): void {
    if (!buildSettings.adDisplayUrl)
      return
    this.whenReady(() => {
      const place = document.createElement('div')
      place.className = 'webview-inline-ad'
      place.append(legacyAd(config))
      container.append(place)
    })
  }

  /** An ad as wide as the container, at its end. */
  createAsyncAd(container: HTMLElement, config: AdConfig): void {
    this.whenReady(() => container.append(responsiveAd(config)))
  }

  /** Ads between the children of a list. Each has a slot of its own with the network. */
  injectFeedAds(container: HTMLElement, config: AdConfig, every = 3): void {
    if (!buildSettings.adDisplayUrl)
      return
    insertBetween(container, every, (index) => {
      const wrapper = document.createElement('div')
      wrapper.className = 'feed-ad-wrapper'
      wrapper.append(adMark())
      this.createInlineAd(wrapper, { ...config, adSlot: `${config.adSlot}_${index}` })
      return wrapper
    })
  }

  processAdQueue(): void {
    for (let build = this.adQueue.shift(); build; build = this.adQueue.shift()) {
      try {
        build()
      }
      catch (error) {
        console.error('Error processing queued ad:', error)
      }
    }
  }

  /** Whether the network's test page can be reached. */
  async testIntegration(): Promise<boolean> {
    if (!buildSettings.adTestUrl)
      return false
    try {
      return (await fetch(buildSettings.adTestUrl)).ok
    }
    catch (error) {
      console.error('WebView ads test failed:', error)
      return false
    }
  }

  getWebViewInfo() {
    return { platform: platformName, isNative: isNativePlatform, userAgent: navigator.userAgent }
  }

  private whenReady(build: () => void): void {
    this.adQueue.push(build)
    if (this.isInitialized)
      this.processAdQueue()
  }
}

export const webViewAdsService = WebViewAdsService.getInstance()

export function initializeWebViewAds(config?: Partial<AdConfig>): Promise<void> {
  return webViewAdsService.initialize({ ...usualAd, ...config })
}
