import type { Ref, ShallowRef } from 'vue'
import type { LiveNote } from './live/useLiveNote'
import type { Note } from '@/core/api/records/note'
import { computed, provide, ref, shallowRef } from 'vue'
import { $i } from '@/core/account/account'
import { $store } from '@/core/stores/preferences'
import { extractLinkUrls } from '../links/extractLinkUrls'
import { parsedText } from '../markup/parsedText'
import { useLiveNote } from './live/useLiveNote'
import { rewriteByPlugins } from './rewriteByPlugins'
import { currentNoteKey } from './surroundings'
import { checkWordMute } from './wordMute'

/** What the card and the detailed note know about the one note they show. */
export interface NoteView extends LiveNote {
  rootEl: Readonly<Ref<HTMLElement | null>>
  isMuted: Ref<boolean>
  isContentShown: Ref<boolean>
  hasTicker: boolean
  /** addresses in the text that get a preview */
  linkUrls: readonly string[]
  translation: ShallowRef<{ sourceLang: string, text: string } | null>
  translating: Ref<boolean>
}

export function useNoteView(given: Note, rootEl: Readonly<Ref<HTMLElement | null>>): NoteView {
  const { note, shown, isDeleted } = useLiveNote(given, rootEl)
  const { userId, user, cw, text } = shown.value
  const { instanceTicker } = $store.state
  const { mutedWords } = $store.reactiveState
  const isShownAnyway = ref(false)

  // Links in the text open the in-app browser with the note they stand in.
  provide(currentNoteKey, note)
  rewriteByPlugins(note)

  return {
    rootEl,
    note,
    shown,
    isDeleted,
    // On a new device the account's preferences come after the first notes.
    isMuted: computed({
      get: () => !isShownAnyway.value && checkWordMute({ userId, cw, text }, $i, mutedWords.value),
      set: isMuted => isShownAnyway.value = !isMuted,
    }),
    isContentShown: ref(false),
    hasTicker: instanceTicker === 'always' || (instanceTicker === 'remote' && Boolean(user.instance)),
    linkUrls: text ? extractLinkUrls(parsedText(text)) : [],
    translation: shallowRef(null),
    translating: ref(false),
  }
}
