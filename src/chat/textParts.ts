import { safeWebAddress } from '@/core/text/links'

export interface TextPart {
  text: string
  href?: string
}

/** Cuts a message into plain text and the addresses in it, which go on to the next white space. */
export function textParts(text: string): TextPart[] {
  return text.split(/(https?:\/\/\S+)/).flatMap((part, index) =>
    part ? [index % 2 ? { text: part, href: safeWebAddress(part) } : { text: part }] : [])
}
