import { ref } from 'vue'

export interface UploadEntry {
  id: string
  /** the file's name */
  name: string
  /** bytes; absent until the first progress report */
  progressMax?: number
  progressValue?: number
  /** object address of the file, for the thumbnail */
  img: string
}

/** The uploads in progress; the uploader keeps the list, every layout shows it. */
export const uploads = ref<UploadEntry[]>([])

/** How a picture is encoded anew before it goes up, by its MIME type. */
export const uploadCompressionTable: Record<string, { quality: number, type: string } | undefined> = {
  'image/jpeg': { quality: 0.85, type: 'image/jpeg' },
  'image/webp': { quality: 0.85, type: 'image/png' },
  'image/svg+xml': { quality: 1, type: 'image/png' },
}

export const mimeTypeExtensions: Record<string, string | undefined> = {
  'image/webp': 'webp',
  'image/jpeg': 'jpg',
  'image/png': 'png',
  'image/avif': 'avif',
}
