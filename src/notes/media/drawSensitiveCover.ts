import type { VNode } from 'vue'
import { h } from 'vue'
import { i18n } from '@/locales/i18n'
import './covers.css'

/** Lies over what is covered, and uncovers it. */
export function drawSensitiveCover(): VNode {
  return h('button', { class: '_button media-cover', type: 'button' }, [
    h('b', [h('i', { class: 'ph-warning-bold' }), ` ${i18n.ts.sensitive}`]),
    h('span', i18n.ts.clickToShow),
  ])
}
