/*
 * Listens to typing in a text field and shows a popup beside the caret while the text before it
 * ends in something findQuery recognises. An input event yields a query, which reaches the popup
 * together with the caret's position through shallow refs, so an open popup is updated in place. A
 * chosen suggestion comes back as the popup's done event, is turned into a replacement by
 * completionOf and written into the field. The directive ties one such object to a field from
 * mounting to unmounting.
 */
import type { ObjectDirective, ShallowRef } from 'vue'
import type { Suggestion, SuggestionQuery } from './suggestions'
import type { PopupHandle } from '@/core/popups/popupLayer'
import getCaretCoordinates from 'textarea-caret'
import { shallowRef } from 'vue'
import { openPopup } from '@/core/popups/popupLayer'
import { replaceInField } from '@/core/text/caret'
import { pickUser } from '@/users/pickUser'
import { completionOf, findQuery } from './suggestions'

type Field = HTMLTextAreaElement | HTMLInputElement

interface OpenSuggestions {
  /** what they are for: they go when the caret moves elsewhere */
  textBeforeCaret: string
  query: ShallowRef<SuggestionQuery>
  /** of the caret, in px of the window */
  position: ShallowRef<{ x: number, y: number }>
  popup: Promise<PopupHandle>
}

/** Suggests people, hashtags, emoji and markup functions beside the caret of a text field. */
export class TextareaAutocomplete {
  private suggestions: OpenSuggestions | null = null

  constructor(private readonly textarea: Field) {
    // Field initialisers run before the constructor's body, so onInput already exists here.
    this.attach()
  }

  attach(): void {
    this.textarea.addEventListener('input', this.onInput)
  }

  detach(): void {
    this.textarea.removeEventListener('input', this.onInput)
    this.close()
  }

  private onInput = () => {
    const query = findQuery(this.textBeforeCaret())
    if (query)
      this.open(query)
    else
      this.close()
  }

  private closeElsewhere = () => {
    if (this.textBeforeCaret() !== this.suggestions?.textBeforeCaret)
      this.close()
  }

  private open(query: SuggestionQuery) {
    const position = this.caretPosition()
    const textBeforeCaret = this.textBeforeCaret()
    if (this.suggestions?.query.value.type === query.type) {
      this.suggestions.query.value = query
      this.suggestions.position.value = position
      // Without this the next selectionchange would find a text other than the remembered one and
      // close the popup in the middle of typing.
      this.suggestions.textBeforeCaret = textBeforeCaret
      return
    }
    this.close()
    document.addEventListener('selectionchange', this.closeElsewhere)
    const suggestions = { query: shallowRef(query), position: shallowRef(position), textBeforeCaret }
    const popup = openPopup(() => import('./OvAutocomplete.vue'), {
      query: suggestions.query,
      position: suggestions.position,
      textarea: this.textarea,
    }, { done: this.complete, selectUser: this.selectUser, closed: this.close })
    this.suggestions = { ...suggestions, popup }
  }

  close = (): void => {
    document.removeEventListener('selectionchange', this.closeElsewhere)
    // The handle may not have arrived yet; waiting for it also disposes a popup that was closed
    // while it was still opening. With the field cleared below, a second close does nothing.
    this.suggestions?.popup.then(popup => popup.dispose())
    this.suggestions = null
  }

  private complete = (suggestion: Suggestion) => {
    this.close()
    const { start, text, caret } = completionOf(suggestion, this.textBeforeCaret())
    replaceInField(this.textarea, start, text, caret)
    this.textarea.focus()
  }

  /** For somebody who isn't among the suggestions. */
  private selectUser = async () => {
    this.close()
    this.complete({ type: 'user', value: await pickUser() })
  }

  private textBeforeCaret() {
    return this.textarea.value.slice(0, this.textarea.selectionStart ?? undefined)
  }

  private caretPosition() {
    const caret = getCaretCoordinates(this.textarea, this.textarea.selectionStart ?? 0)
    const { left, top } = this.textarea.getBoundingClientRect()
    // The measured coordinates start at the field's own corner and ignore scrolling: with the
    // field at 100, the caret at 40 and 10 scrolled away, x is 130.
    return { x: left + caret.left - this.textarea.scrollLeft, y: top + caret.top - this.textarea.scrollTop }
  }
}

const attached = new WeakMap<Field, TextareaAutocomplete>()

/** Suggestions while somebody types in the field. */
export const vAutocomplete: ObjectDirective<Field> = {
  mounted: field => void attached.set(field, new TextareaAutocomplete(field)),
  unmounted: field => attached.get(field)?.detach(),
}
