import { onBeforeUnmount, shallowRef } from 'vue'
import { isNativePlatform } from '@/core/platform/platform'
import { useRuns } from '@/core/useRuns'

/** The camera's picture and sound. Of several starts only the last one counts: the others' light goes out at once. */
export function useCamera() {
  const media = shallowRef<MediaStream>()
  const facesUser = shallowRef(false)
  const runs = useRuns()

  function stop() {
    runs.begin()
    media.value?.getTracks().forEach(track => track.stop())
    media.value = undefined
  }

  async function start(): Promise<void> {
    stop()
    const isLate = runs.begin()
    const video = { facingMode: facesUser.value ? 'user' : 'environment', width: { ideal: 1280 }, height: { ideal: 720 } }
    // Without encryption a browser has no media devices: that fails like a refused camera.
    const captured = await navigator.mediaDevices.getUserMedia(isNativePlatform
      ? { video: { ...video, frameRate: { ideal: 30 } }, audio: { echoCancellation: true, noiseSuppression: true, autoGainControl: true } }
      : { video, audio: true })
    if (isLate())
      captured.getTracks().forEach(track => track.stop())
    else
      media.value = captured
  }

  onBeforeUnmount(stop)
  return { media, facesUser, start, stop }
}
