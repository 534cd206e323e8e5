import type { VNode } from 'vue'
import { h } from 'vue'

/** Tells that a link leaves the app. */
export function drawOutsideIcon(): VNode {
  return h('i', { class: 'ph-arrow-square-out-bold outside' })
}
