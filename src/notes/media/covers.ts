import type { DriveFile } from '@/core/api/records/drive'
import { shallowReactive } from 'vue'
import { $store } from '@/core/stores/preferences'

const { nsfw } = $store.reactiveState
/** What somebody chose holds wherever the same record is shown, until the list is loaded anew. */
const chosen = shallowReactive(new WeakMap<DriveFile, boolean>())

/** Whether a picture or video is covered: as somebody chose, else as it's marked and the preference has it. */
export function isCovered(file: DriveFile): boolean {
  return chosen.get(file) ?? (nsfw.value === 'force' || (file.isSensitive && nsfw.value !== 'ignore'))
}

export function setCovered(file: DriveFile, covered: boolean): void {
  chosen.set(file, covered)
}
