import type { InjectionKey, MaybeRef, Ref } from 'vue'
import type { Clip } from '@/core/api/records/collections'
import type { Note } from '@/core/api/records/note'

// What the places where notes stand tell the notes, and a note what stands in it.

/** All notes there are of one channel, so none says of which. */
export const inChannelKey: InjectionKey<MaybeRef<boolean>> = Symbol('inChannel')

/** the clip whose page it is */
export const currentClipPageKey: InjectionKey<Readonly<Ref<Clip | undefined>>> = Symbol('currentClipPage')

/** the note around a link */
export const currentNoteKey: InjectionKey<Readonly<Ref<Note>> | null> = Symbol('currentNote')
