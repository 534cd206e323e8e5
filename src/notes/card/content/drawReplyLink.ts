import type { VNode } from 'vue'
import { h } from 'vue'
import { appLink } from '@/core/router/appLink'
import { i18n } from '@/locales/i18n'

/** Stands before the text of a note that answers another, and leads there. */
export function drawReplyLink(replyId: string): VNode {
  return h('a', { 'class': 'reply-link', ...appLink(`/pruffs/${replyId}`), 'aria-label': i18n.ts.reply }, [
    h('i', { class: 'ph-arrow-bend-left-up-bold' }),
  ])
}
