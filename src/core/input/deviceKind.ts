import { $store } from '../stores/preferences'
import { windowWidth } from './windowSize'

export type DeviceKind = 'smartphone' | 'tablet' | 'desktop'

export function detectDeviceKind(userAgent: string, width: number): DeviceKind {
  const agent = userAgent.toLowerCase()
  if (agent.includes('ipad'))
    return 'tablet'
  if (!/mobile|iphone|android/.test(agent))
    return 'desktop'
  return width > 700 ? 'tablet' : 'smartphone'
}

export const deviceKind = $store.state.overridedDeviceKind ?? detectDeviceKind(navigator.userAgent, window.innerWidth)

/** Whether there is room for one thing at a time. */
export const isPhoneSized = (): boolean => deviceKind === 'smartphone' || windowWidth.value <= 500

/** Turns true at the first touch on a device that has a mouse as well. */
// eslint-disable-next-line import/no-mutable-exports -- whoever imports it sees the change
export let isTouchUsing = deviceKind !== 'desktop'

if (!isTouchUsing && navigator.maxTouchPoints > 0)
  window.addEventListener('touchstart', () => isTouchUsing = true, { passive: true, once: true })
