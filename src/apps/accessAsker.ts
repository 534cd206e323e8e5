import { charactersOf } from '@/core/text/characters'
import { oneLine } from '@/core/text/oneLine'

/** What is known of an app before it's let in. */
export interface AccessAsker {
  /** as it calls itself, if it does */
  name?: string | null
  /** where the browser goes with the answer */
  callback?: string
}

/** Inside another page the question could be dressed up as something else, and answered by accident. */
export const isFramed = window.top !== window

const longestName = 60

/** So short, and turned around by nothing, that the name can't be read as a part of the question. */
export function nameOfAsker(name: string): string {
  const characters = Array.from(charactersOf(oneLine(name)))
  return characters.length > longestName ? `${characters.slice(0, longestName).join('')}…` : characters.join('')
}
