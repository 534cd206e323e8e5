import type { VNode } from 'vue'
import type { DriveFile } from '@/core/api/records/drive'
import { h, shallowReactive } from 'vue'
import { $store } from '@/core/stores/preferences'
import { i18n } from '@/locales/i18n'
import './covers.css'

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

/** Lies over what is covered, and uncovers it. */
export function drawSensitiveCover(): VNode {
  return h('button', { class: '_button media-cover', type: 'button' }, [
    h('b', [h('i', { class: 'ph-warning-bold' }), ` ${i18n.ts.sensitive}`]),
    h('span', i18n.ts.clickToShow),
  ])
}

export function drawHideButton(): VNode {
  const label = i18n.ts.hide
  return h('button', { 'class': '_button _touchable media-hide', 'type': 'button', 'aria-label': label, 'data-tooltip': label }, [
    h('i', { class: 'ph-eye-slash-bold' }),
  ])
}
