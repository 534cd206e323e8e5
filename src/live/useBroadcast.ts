import { computed, onBeforeUnmount, onDeactivated, onMounted, ref } from 'vue'
import { $i } from '@/core/account/account'
import { apiRequest } from '@/core/api/request'
import { buildSettings } from '@/core/buildSettings'
import { useUnsaved } from '@/core/drafts/unsaved'
import { checkCameraPermission } from '@/core/platform/camera'
import { isNativePlatform } from '@/core/platform/platform'
import { showAlert } from '@/core/popups/dialogs'
import { useRuns } from '@/core/useRuns'
import { i18n } from '@/locales/i18n'
import { cameraStreaming } from './CameraStreamingService'
import { useCamera } from './useCamera'

const fail = (text: string) => void showAlert({ type: 'error', text })

/** Whether the phone lets its camera be used. */
async function askPhone(): Promise<boolean> {
  try {
    if (!await checkCameraPermission()) {
      fail(i18n.ts._stream.cameraForbidden)
      return false
    }
  }
  catch {
    fail(i18n.ts._stream.cameraNotAsked)
    return false
  }
  if (!(await cameraStreaming.requestPermissions()).microphone)
    console.warn('Microphone permission not granted, audio streaming may not work')
  return true
}

/** The relay takes one picture at a time: that of the page that was the last to begin. */
let onAir: symbol | undefined

/** The camera's picture, and its way to everybody. Both end with the page. */
export function useBroadcast() {
  const self = Symbol('broadcast')
  const runs = useRuns()
  const { media, facesUser, start: startCamera, stop: stopCamera } = useCamera()
  /** of what is on the air */
  const streamId = ref<string>()
  const isLive = computed(() => streamId.value !== undefined)
  const isBusy = ref(false)
  let isGone = false
  useUnsaved({ isUnsaved: () => isLive.value })

  /** Settles when the camera is there, or can't be. */
  let opening: Promise<void> | undefined

  function openCamera() {
    return opening = startCamera().catch((error) => {
      console.error('The camera could not be used:', error)
      if (!isGone)
        fail(i18n.ts._stream.cameraFailed)
    })
  }

  /** The end of a broadcast ends the camera's, too. */
  const hasPicture = () => media.value?.getVideoTracks().some(({ readyState }) => readyState === 'live') ?? false

  /** The on-screen keyboard resizes the window, too: while the picture is on the air, or about to be, nothing is restarted. */
  let resizeTimer: ReturnType<typeof setTimeout>
  function onResize() {
    clearTimeout(resizeTimer)
    resizeTimer = setTimeout(() => {
      if (hasPicture() && !isLive.value && !isBusy.value)
        openCamera()
    }, 100)
  }

  onMounted(async () => {
    if (isNativePlatform && !await askPhone())
      return
    if (isGone)
      return
    await openCamera()
    if (isNativePlatform && !isGone) {
      window.addEventListener('resize', onResize)
      cameraStreaming.optimizeForNetworkConditions()
    }
  })

  function flip() {
    if (isLive.value || isBusy.value)
      return
    facesUser.value = !facesUser.value
    openCamera()
  }

  async function goLive(isLate: () => boolean) {
    // Whoever is quicker than the camera waits for it.
    await opening
    if (isLate())
      return
    if (!media.value) {
      // It may be free by now: then the next press finds it.
      opening = startCamera().catch(() => {})
      return fail(i18n.ts._stream.noCamera)
    }
    if (!$i)
      return fail(i18n.ts._stream.signInToStream)
    if (!buildSettings.liveRelayUrl)
      return fail(i18n.ts._stream.noRelay)
    if (!hasPicture())
      await openCamera()
    const picture = media.value
    // Why there is none has been said.
    if (!picture || isLate())
      return
    const { id, streamKey, key } = await apiRequest('live/create', { title: 'Live Stream', autoPost: false })
    if (isLate())
      return
    const usedKey = streamKey ?? key
    if (!usedKey)
      throw new Error('No stream key received from server')
    onAir = self
    const isOnAir = await cameraStreaming.startStreaming(picture, { streamKey: usedKey, rtmpUrl: buildSettings.liveIngestUrl, videoCodec: 'h264', audioCodec: 'aac' })
    // Whoever has left has ended this. What is on the air by now is another page's.
    if (isLate())
      return
    if (!isOnAir) {
      // A relay that hears nothing would still keep them on the air.
      stop()
      return fail(i18n.ts._stream.startFailed)
    }
    streamId.value = id
  }

  function stop() {
    if (onAir === self)
      cameraStreaming.stopStreaming()
    streamId.value = undefined
  }

  async function toggle() {
    if (isBusy.value)
      return
    if (isLive.value)
      return stop()
    isBusy.value = true
    const isLate = runs.begin()
    try {
      await goLive(isLate)
    }
    catch (error) {
      if (!isLate())
        fail(error instanceof Error ? error.message : i18n.ts._stream.startFailed)
    }
    if (!isLate())
      isBusy.value = false
  }

  /** Nobody goes on the air who has left before that began. */
  onDeactivated(() => {
    if (!isBusy.value)
      return
    runs.begin()
    isBusy.value = false
    stop()
  })

  onBeforeUnmount(() => {
    isGone = true
    clearTimeout(resizeTimer)
    window.removeEventListener('resize', onResize)
    stop()
    stopCamera()
  })

  return { media, streamId, isLive, isBusy, flip, toggle }
}
