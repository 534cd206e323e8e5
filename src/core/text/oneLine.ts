import { shortened } from './shortened'

/** Names, titles and the choices of polls are shorter on every server. */
const longest = 300
const turners = /[\u202A-\u202E\u2066-\u2069]/g

/**
 * A name, or what somebody else wrote, for a place in a line: short, and without the characters that turn the
 * reading direction. They would let "invoice…fdp.exe" read "invoiceexe.pdf".
 */
export function oneLine(text: string): string {
  return shortened(text.replace(turners, ''), longest)
}
