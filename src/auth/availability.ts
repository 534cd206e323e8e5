/*
 * Judges what is typed into the sign-up form's name and address fields, and gives each a note to
 * show under it. Both checks pass their rule to one shared watcher, which shows the verdict at
 * once or a waiting note while the server is asked.
 */
import type { Ref } from 'vue'
import { shallowRef, watch } from 'vue'
import { i18n } from '@/locales/i18n'
import { askAsVisitor } from './askAsVisitor'

/** What stands under a field of the sign-up form. */
export interface FieldNote {
  kind: 'wait' | 'good' | 'fair' | 'bad'
  text: string
}

const bad = (text: string): FieldNote => ({ kind: 'bad', text })

/** Tells about the text that stands in the field now: a late answer for an earlier one is dropped. */
function useCheck(field: Ref<string>, check: (text: string) => FieldNote | Promise<FieldNote>): Ref<FieldNote | undefined> {
  const note = shallowRef<FieldNote>()
  watch(field, async (text) => {
    // An emptied field has no note, and an answer still on its way no longer matches it.
    if (!text) {
      note.value = undefined
      return
    }
    const answer = check(text)
    note.value = answer instanceof Promise ? { kind: 'wait', text: i18n.ts.checking } : answer
    // A failed request becomes a bad note too, or the waiting one would stay.
    const found = await Promise.resolve(answer).catch(() => bad(i18n.ts.error))
    if (text === field.value)
      note.value = found
  })
  return note
}

const available = (): FieldNote => ({ kind: 'good', text: i18n.ts.available })

export function useUsernameCheck(username: Ref<string>) {
  return useCheck(username, (username) => {
    if (!/^\w+$/.test(username))
      return bad(i18n.ts.usernameInvalidFormat)
    // Format and length come first: a name of 21 characters is refused without a request.
    if (username.length > 20)
      return bad(i18n.ts.tooLong)
    return askAsVisitor('username/available', { username })
      .then(answer => answer.available ? available() : bad(i18n.ts.unavailable))
  })
}

export function useEmailCheck(emailAddress: Ref<string>) {
  return useCheck(emailAddress, async (emailAddress) => {
    const answer = await askAsVisitor('email-address/available', { emailAddress })
    return answer.available
      ? available()
      : bad((answer.reason && i18n.ts._emailUnavailable[answer.reason]) || i18n.ts.unavailable)
  })
}
