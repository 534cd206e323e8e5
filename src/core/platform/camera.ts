/*
 * Gets pictures from the phone's library or camera and hands them on as `File` objects, whichever
 * form the plugin delivers them in. Both ways end in `photoFile`; taking a photo first passes the
 * permission check, choosing one doesn't.
 */
import { base64ToBlob } from '../bytes'
import { isNativePlatform } from './platform'

/**
 * Loads the plugin when a function first needs it, not at the start.
 */
const loadCamera = async () => (await import('@capacitor/camera'))

/** Whether the camera may be used; a phone asks its owner when it hasn't yet. */
export async function checkCameraPermission(): Promise<boolean> {
  if (!isNativePlatform)
    return true
  const { Camera } = await loadCamera()
  const { camera } = await Camera.checkPermissions()
  // The request is made only if the check hasn't already said `granted`.
  return camera === 'granted' || (await Camera.requestPermissions({ permissions: ['camera'] })).camera === 'granted'
}

/** Lets people choose from the phone's own pictures. Nothing chosen is an empty list. */
export async function choosePhonePhotos(multiple: boolean): Promise<File[]> {
  const { Camera } = await loadCamera()
  // A limit of 0 sets none.
  const { photos } = await Camera.pickImages({ quality: 90, limit: multiple ? 0 : 1 })
  // One picture that can't be read makes the whole choice fail.
  return Promise.all(photos.map(async ({ webPath, format = 'jpg', ...photo }) => {
    if (webPath) {
      const blob = await (await fetch(webPath)).blob()
      return photoFile('media', blob, format)
    }
    const { base64String } = photo as { base64String?: string }
    if (!base64String)
      throw new Error('The photo library gave neither an address nor data')
    return photoFile('photo', base64ToBlob(base64String), format)
  }))
}

export async function takePhonePhoto(): Promise<File> {
  if (!await checkCameraPermission())
    throw new Error('Camera permission not granted')
  const { Camera, CameraResultType, CameraSource } = await loadCamera()
  const { base64String, format } = await Camera.getPhoto({
    quality: 90,
    allowEditing: false,
    resultType: CameraResultType.Base64,
    source: CameraSource.Camera,
  })
  if (!base64String)
    throw new Error('Failed to capture photo')
  return photoFile('photo', base64ToBlob(base64String), format)
}

function photoFile(name: string, blob: Blob, format: string) {
  // The blob's own type goes first; without one, `png` gives `image/png`.
  return new File([blob], `${name}_${Date.now()}.${format}`, { type: blob.type || `image/${format}` })
}
