/*
 * Builds a note's header as plain vnodes: the author's name and handle on one side, the time and
 * visibility marks on the other. The name links to the user's page, and the time is the link to
 * the note's own page.
 */
import type { VNode } from 'vue'
import type { Note } from '@/core/api/records/note'
import { h } from 'vue'
import { appLink } from '@/core/router/appLink'
import { i18n } from '@/locales/i18n'
import { drawTime } from '@/ui/display/drawTime'
import { drawUserName } from '@/ui/display/drawUserName'
import { notePagePath, userPagePath } from '@/ui/display/userPaths'
import { drawVisibility } from './drawVisibility'
import '@/core/input/directives/userPreview'
import './noteHeader.css'

/** Who wrote a note, and when. */
export function drawNoteHeader(note: Note): VNode {
  const { user } = note
  // The attribute carries the user's id; appLink's props are spread last, so a key they shared
  // would win.
  const name = h('a', { 'class': 'name', 'data-user-preview': user.id, ...appLink(userPagePath(user)) }, [drawUserName({ user })])
  const time = h('a', appLink(notePagePath(note)), [drawTime({ time: note.createdAt })])

  return h('header', { class: 'note-header' }, [
    h('div', { class: 'author' }, [
      user.isBot ? h('div', { class: 'names' }, [name, h('span', { class: 'is-bot' }, i18n.ts.botMark)]) : name,
      h('div', { class: 'acct' }, `@${user.username}`),
    ]),
    h('div', { class: 'info' }, [time, ...drawVisibility(note)]),
  ])
}
