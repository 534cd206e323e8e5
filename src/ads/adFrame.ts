import type { AdConfig } from './adConfig'
import { buildSettings } from '@/core/buildSettings'
import '@/core/input/guestFrames'
import './ads.css'

interface FrameContent {
  /** the network's script */
  address: string
  /** data fields of the element that the loader fills */
  ad?: Record<string, string | undefined>
  /** what the older display script reads */
  globals?: Record<string, unknown>
}

export type AdState = 'pushed' | 'filled' | 'empty' | 'failed'

/** What was put into the page for the ad, with its mark. */
const placeOf = (frame: Element) => frame.closest('.feed-ad-wrapper, .inline-ad-wrapper') ?? frame.closest('.webview-inline-ad') ?? frame

const listeners = new WeakMap<HTMLIFrameElement, (state: AdState) => void>()
const highest = 300

addEventListener('message', ({ source, data }) => {
  const frame = Array.from(document.querySelectorAll<HTMLIFrameElement>('.adFrame')).find(frame => frame.contentWindow === source)
  if (!frame || !['pushed', 'filled', 'empty', 'failed'].includes(data?.state))
    return
  if (data.state === 'filled')
    frame.style.height = `${Math.min(Math.max(Number(data.height) || 0, 90), highest)}px`
  else if (data.state !== 'pushed')
    placeOf(frame).remove()
  listeners.get(frame)?.(data.state)
})

/**
 * A frame in which the ad network's scripts run. Without an origin of its own it sees neither the client's page nor the
 * credential in its storage. It goes by itself when no ad comes.
 */
function openFrame(content: FrameContent, onState: (state: AdState) => void = () => {}): HTMLIFrameElement {
  const frame = document.createElement('iframe')
  frame.className = 'adFrame guest-frame'
  frame.title = 'Ad'
  frame.setAttribute('sandbox', 'allow-scripts allow-popups allow-popups-to-escape-sandbox')
  const json = JSON.stringify(content).replaceAll('<', '\\u003c')
  frame.srcdoc = `<!doctype html><meta charset="utf-8"><style>body { margin: 0 } ins { text-decoration: none }</style><body>`
    + `<script id="ad" type="application/json">${json}</script><script src="${location.origin}/client-assets/ad-frame.js"></script>`
  listeners.set(frame, onState)
  return frame
}

function loaderAddress(adClient: string): string {
  const url = new URL(buildSettings.adLoaderUrl!)
  url.searchParams.set('client', adClient)
  return url.href
}

/** An ad that takes the width it's given. */
export function responsiveAd({ adClient, adSlot, adFormat, adLayoutKey }: AdConfig, onState?: (state: AdState) => void): HTMLIFrameElement {
  const ad = { adClient, adSlot, adFormat: adFormat || 'fluid', adLayoutKey: adLayoutKey || undefined, fullWidthResponsive: 'true' }
  return openFrame({ address: loaderAddress(adClient), ad }, onState)
}

/** An ad of a fixed size, drawn by the network's older script. */
export function legacyAd({ adClient, adSlot, width, height }: AdConfig): HTMLIFrameElement {
  const globals = { google_ad_client: adClient, google_ad_slot: adSlot, google_ad_width: width || 320, google_ad_height: height || 250 }
  const frame = openFrame({ address: buildSettings.adDisplayUrl!, globals })
  frame.style.maxWidth = `${globals.google_ad_width}px`
  return frame
}

/** Tries whether the network's loader can be had. */
export function tryLoader(adClient: string): Promise<void> {
  return new Promise((resolve, reject) => {
    const frame = openFrame({ address: loaderAddress(adClient) }, (state) => {
      frame.remove()
      if (state === 'failed')
        reject(new Error('Failed to load AdSense script'))
      else
        resolve()
    })
    frame.hidden = true
    document.body.append(frame)
  })
}
