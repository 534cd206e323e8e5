import { shallowRef } from 'vue'

/** What a screen reader says next. Each has its number, so that the same text can be said again. */
export const announcement = shallowRef({ text: '', number: 0 })

/** Says what happens elsewhere than where the reader is, for instance that a file has arrived. */
export function announce(text: string): void {
  announcement.value = { text, number: announcement.value.number + 1 }
}
