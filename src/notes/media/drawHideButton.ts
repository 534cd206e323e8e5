import type { VNode } from 'vue'
import { h } from 'vue'
import { i18n } from '@/locales/i18n'
import './covers.css'

/** Covers a picture or video that is shown. */
export function drawHideButton(): VNode {
  const label = i18n.ts.hide
  return h('button', { 'class': '_button _touchable media-hide', 'type': 'button', 'aria-label': label, 'data-tooltip': label }, [
    h('i', { class: 'ph-eye-slash-bold' }),
  ])
}
