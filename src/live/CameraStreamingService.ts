import type { RelayStreamConfig } from './RelayStreamingService'
import { isNativePlatform } from '@/core/platform/platform'
import { relayStreaming } from './RelayStreamingService'

/** What the page for going live needs of the camera and the relay. */
export const cameraStreaming = {
  /** A browser asks by itself when the camera is used. */
  async requestPermissions(): Promise<{ camera: boolean, microphone: boolean }> {
    if (!isNativePlatform)
      return { camera: true, microphone: true }
    try {
      const media = await navigator.mediaDevices.getUserMedia({ video: true, audio: true })
      media.getTracks().forEach(track => track.stop())
      return { camera: true, microphone: true }
    }
    catch {
      return { camera: false, microphone: false }
    }
  },

  /** True once the picture is on its way. */
  async startStreaming(media: MediaStream, config: RelayStreamConfig): Promise<boolean> {
    try {
      return await relayStreaming.connect(config) && await relayStreaming.startStreaming(media)
    }
    catch (error) {
      // The event of a socket tells its address, and that the key.
      console.error('The relay could not be reached:', error instanceof Error ? error.message : 'connection failed')
      return false
    }
  },

  stopStreaming: () => relayStreaming.disconnect(),

  async optimizeForNetworkConditions(): Promise<void> {
    const { connection } = navigator as { connection?: { effectiveType?: string } }
    if (!isNativePlatform || !connection)
      return
    console.info('Network:', connection.effectiveType)
    if (['slow-2g', '2g'].includes(connection.effectiveType ?? ''))
      console.warn('Slow network detected, consider reducing quality')
  },
}
