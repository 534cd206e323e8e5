/**
 * What people or servers wrote, as it stands, for dialogs and all else that reads markup.
 * A word joiner keeps a closing tag in the text from ending it there.
 */
export function plain(text: string): string {
  return text.trim() && `<plain>${text.replaceAll('</plain>', '<\u2060/plain>')}</plain>`
}
