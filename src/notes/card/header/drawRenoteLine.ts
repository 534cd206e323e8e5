/*
 * Draws the line above an echoed note: the echoing user's avatar and name, the time and the
 * visibility marks. It reads the outer record in view.note, not the note that is shown below. For
 * the signed-in user's own echo the time becomes a button whose menu takes the echo back.
 */
import type { VNode } from 'vue'
import type { NoteView } from '../useNoteView'
import { h } from 'vue'
import { $i } from '@/core/account/account'
import { requestDeletion } from '@/core/api/requestDeletion'
import { openPopupMenu } from '@/core/popups/dialogs'
import { appLink } from '@/core/router/appLink'
import { i18n } from '@/locales/i18n'
import { drawAvatar } from '@/ui/display/drawAvatar'
import { drawTime } from '@/ui/display/drawTime'
import { drawUserName } from '@/ui/display/drawUserName'
import { userPagePath } from '@/ui/display/userPaths'
import { hideNote } from '../hideNote'
import { drawVisibility } from './drawVisibility'
import '@/core/input/directives/userPreview'
import './renoteLine.css'

/** Who echoed the note below, and when. */
export function drawRenoteLine(view: NoteView): VNode {
  const renote = view.note.value
  const { user } = renote
  // Splitting keeps the word order of each language: "Renoted by {user}" gives "Renoted by " and
  // "", and the linked name goes between them.
  const [before, after] = i18n.ts.renotedBy.split('{user}')
  const name = h('a', { 'data-user-preview': user.id, ...appLink(userPagePath(user)) }, [drawUserName({ user })])
  const time = drawTime({ time: renote.createdAt })

  return h('div', { class: 'renote-line' }, [
    drawAvatar({ user }),
    h('i', { class: 'ph-repeat-bold' }),
    h('span', { class: 'who' }, [before, name, after]),
    h('div', { class: 'info' }, [
      $i?.id === user.id
        ? h('button', { class: '_button', type: 'button', onClick: event => openMenu(event, view) }, [h('i', { class: 'ph-caret-down-bold' }), ' ', time])
        : h('button', { class: '_button', type: 'button' }, [time]),
      ...drawVisibility(renote),
    ]),
  ])
}

/**
 * currentTarget is read while the click is still being handled, as the browser clears it
 * afterwards. A detail of 0 marks a click made with the keyboard.
 */
function openMenu({ currentTarget, detail }: MouseEvent, { note, isDeleted }: NoteView): void {
  openPopupMenu([{
    text: i18n.ts.unrenote,
    icon: 'ph-trash-bold',
    danger: true,
    action: () => hideNote(isDeleted, note.value.id, requestDeletion('notes/delete', { noteId: note.value.id })),
  }], currentTarget as HTMLElement, { viaKeyboard: detail === 0 })
}
