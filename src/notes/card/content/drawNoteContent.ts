/*
 * Draws a note's body in a fixed order: text, translation, media, poll, link previews and the
 * quoted note. It reads the view's refs while drawing, so the component that calls it is drawn
 * again when they change.
 */
import type { Ref, VNode } from 'vue'
import type { NoteView } from '../useNoteView'
import type { Note } from '@/core/api/records/note'
import { h } from 'vue'
import { i18n } from '@/locales/i18n'
import { drawUrlPreview } from '@/notes/links/drawUrlPreview'
import { drawMarkup } from '@/notes/markup/drawMarkup'
import { drawMediaList } from '@/notes/media/drawMediaList'
import OvLoading from '@/ui/display/OvLoading.vue'
import OvNoteSimple from '../OvNoteSimple.vue'
import { drawReplyLink } from './drawReplyLink'
import OvPoll from './OvPoll.vue'
import './noteContent.css'

/**
 * With detailed, link previews are drawn in detail instead of compactly.
 */
interface NoteContentProps {
  view: NoteView
  detailed?: boolean
  /** for who draws it right in the component that provides this */
  currentNote?: Ref<Note>
}

/** All that a content warning hides. */
export function drawNoteContent({ view, detailed, currentNote }: NoteContentProps): VNode {
  const note = view.shown.value
  // Parts without content come out as undefined, null or 0 and are filtered out at the end, so a
  // count of no files isn't printed.
  return h('div', { class: 'note-content' }, [
    drawMarkup(
      { text: note.text, author: note.user, customEmojis: note.emojis, currentNote },
      note.replyId ? [drawReplyLink(note.replyId)] : [],
      note.renote ? [h('span', { class: 'echo' }, i18n.ts.quotedNote)] : [],
    ),
    drawTranslation(view, currentNote),
    note.files?.length && drawMediaList({ mediaList: note.files }),
    note.poll && h(OvPoll, { note }),
    ...view.linkUrls.map(url => drawUrlPreview({ url, compact: !detailed, detail: detailed })),
    note.renote && h('div', { key: 'quoted', class: 'quoted' }, [h(OvNoteSimple, { note: note.renote })]),
  ].filter(Boolean))
}

/**
 * Loading sign and finished translation share a key, so Vue keeps one element for both and doesn't
 * confuse it with neighbours that come and go.
 */
function drawTranslation({ translating, translation, shown }: NoteView, currentNote?: Ref<Note>): VNode | undefined {
  if (translating.value)
    return h('div', { key: 'translation', class: 'translation' }, [h(OvLoading, { mini: true })])
  // Neither requested nor there: the filter in the caller drops it.
  if (!translation.value)
    return
  const { sourceLang, text } = translation.value
  const { user, emojis } = shown.value
  // Handed to drawMarkup as what precedes the text, so it runs in the same line.
  const heading = h('b', `${i18n.t('translatedFrom', { x: sourceLang })}: `)
  return h('div', { key: 'translation', class: 'translation' }, [
    drawMarkup({ text, author: user, customEmojis: emojis, currentNote }, [heading]),
  ])
}
