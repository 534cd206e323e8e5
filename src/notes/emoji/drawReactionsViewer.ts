import type { VNode } from 'vue'
import type { Note } from '@/core/api/records/note'
import { h } from 'vue'
import { apiRequest } from '@/core/api/request'
import { showRipple } from '@/core/input/directives/ripple'
import { popupAtRest } from '@/core/input/HoverPopup'
import { lightImpact } from '@/core/platform/haptics'
import { openPopup } from '@/core/popups/popupLayer'
import { asText } from '@/core/text/asText'
import { formatNumber } from '@/ui/display/numbers'
import { drawReactionIcon } from './drawReactionIcon'
import { canToggleReaction, toggleReaction } from './toggleReaction'
import './reactionsViewer.css'

/** The bar knows its note: so one listener and one popup do for the reactions of all notes. */
interface ReactionBar extends HTMLElement {
  note: Note
}

/** More are only counted: they would push all else off the screen. */
const mostShown = 50

/** The reactions to a note with their counts. A click gives the same one, or takes it back. */
export function drawReactionsViewer(note: Note): VNode | undefined {
  // A reaction that everybody took back stays in the record with a count of 0.
  const reactions = Object.keys(note.reactions).filter(reaction => note.reactions[reaction]! > 0)
  if (!reactions.length)
    return
  const shown = reactions.filter((reaction, index) => index < mostShown || reaction === note.myReaction)
  const rest = reactions.length - shown.length
  return h('div', { 'key': 'reactions', 'class': 'note-reactions', '.note': note, onClick }, [
    ...shown.map(reaction => drawReaction(note, reaction)),
    rest ? h('span', { class: 'rest' }, `+${formatNumber(rest)}`) : undefined,
  ])
}

function drawReaction({ reactions, myReaction, emojis }: Note, reaction: string): VNode {
  const isMine = myReaction === reaction
  return h('button', {
    'key': reaction,
    'class': ['_button', { reacted: isMine, canToggle: canToggleReaction(reaction) }],
    'type': 'button',
    'aria-pressed': isMine,
    'data-reaction': reaction,
  }, [
    drawReactionIcon({ reaction, customEmojis: emojis }),
    h('span', { class: 'count' }, asText(reactions[reaction])),
  ])
}

function reactionAt(button: HTMLElement) {
  const { note } = button.parentElement as ReactionBar
  return { note, reaction: button.dataset.reaction! }
}

function onClick({ target }: MouseEvent): void {
  const button = (target as Element).closest('button')
  if (!button)
    return
  lightImpact()
  const { note, reaction } = reactionAt(button)
  if (!canToggleReaction(reaction))
    return
  showRipple(button)
  toggleReaction(note, reaction)
}

// who reacted so
popupAtRest('data-reaction', 100, async (showing, targetElement) => {
  const { note, reaction } = reactionAt(targetElement)
  const count = note.reactions[reaction]!
  const reactions = await apiRequest('notes/reactions', { noteId: note.id, type: reaction, limit: 11, _cacheKey_: count })
    .catch(error => console.error('Nobody knows who reacted:', error))
  if (!reactions || !showing.value)
    return
  openPopup(() => import('./OvReactionsViewer.details.vue'), {
    showing,
    reaction,
    users: reactions.map(({ user }) => user),
    count,
    emojis: note.emojis,
    targetElement,
  }, {}, 'closed')
})
