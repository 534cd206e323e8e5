import { ref } from 'vue'
import { holdWork } from './drafts/unsaved'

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

holdWork({ isUnsaved: () => uploads.value.length > 0, name: () => uploads.value.map(({ name }) => name).join(', ') })
