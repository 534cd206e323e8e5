/*
 * Turns a note's visibility into icons, and shows the recipients of a direct note while the
 * pointer rests on its envelope. The two halves meet in one attribute: drawVisibility writes the
 * user ids into it, joined by spaces, and the popup callback splits them again to ask for the
 * users.
 */
import type { VNode } from 'vue'
import type { Note } from '@/core/api/records/note'
import { h } from 'vue'
import { apiRequest } from '@/core/api/request'
import { popupAtRest } from '@/core/input/HoverPopup'
import { openPopup } from '@/core/popups/popupLayer'
import { i18n } from '@/locales/i18n'

const recipients = 'data-recipients'

type Audience = Pick<Note, 'visibility' | 'localOnly' | 'visibleUserIds'>

/** Who may see a note, unless that's everybody. */
export function drawVisibility({ visibility, localOnly, visibleUserIds }: Audience): VNode[] {
  const marks: VNode[] = []
  // A public note matches no branch. The local-only mark is independent, so a note gets two marks
  // at most.
  if (visibility === 'home')
    marks.push(drawMark('ph-house-bold', i18n.ts._visibility.home))
  else if (visibility === 'followers')
    marks.push(drawMark('ph-lock-open-bold', i18n.ts._visibility.followers))
  else if (visibility === 'specified')
    marks.push(drawMark('ph-envelope-simple-open-bold', i18n.ts._visibility.specified, { [recipients]: visibleUserIds?.join(' ') }))
  if (localOnly)
    marks.push(drawMark('ph-hand-fist-bold', i18n.ts._visibility.localOnly))
  return marks
}

function drawMark(icon: string, label: string, attributes?: Record<string, string | undefined>): VNode {
  return h('i', { 'class': icon, 'role': 'img', 'aria-label': label, ...attributes })
}

// Resting on the envelope of a direct note tells whom it went to.
popupAtRest(recipients, 300, async (showing, targetElement) => {
  const userIds = targetElement.getAttribute(recipients)!.split(' ')
  // With 14 recipients, at most 10 users are asked for, while count still says 14. A failed
  // request gives an empty list, and no tooltip opens.
  const users = await apiRequest('users/show', { userIds, limit: 10 }).catch(() => [])
  // The pointer may have left during the request.
  if (users.length && showing.value)
    openPopup(() => import('@/ui/overlays/OvUsersTooltip.vue'), { showing, users, count: userIds.length, targetElement }, {}, 'closed')
})
