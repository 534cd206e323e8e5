/*
 * Chooses the placeholder, the button's text and its icon for the post form. A renote counts
 * before a reply when both are given, and a channel changes the placeholder alone.
 */
import type { PostFormProps } from './noteContent'
import { i18n } from '@/locales/i18n'

/** What the post form says, by what is written in it. */
export function purposeTexts({ renote, reply, channel }: Pick<PostFormProps, 'renote' | 'reply' | 'channel'>) {
  const { quotePlaceholder, replyPlaceholder, channelPlaceholder, _placeholders } = i18n.ts._postForm
  if (renote)
    return { placeholder: quotePlaceholder, send: i18n.ts.quote, sendIcon: 'ph-quotes-bold' }
  if (reply)
    return { placeholder: replyPlaceholder, send: i18n.ts.reply, sendIcon: 'ph-arrow-u-up-left-bold' }
  // Drawn anew on each call, so asking twice for the same form can give two different questions.
  const questions = Object.values(_placeholders)
  return {
    placeholder: channel ? channelPlaceholder : questions[Math.floor(Math.random() * questions.length)]!,
    send: i18n.ts.note,
    sendIcon: 'ph-paper-plane-tilt-bold',
  }
}
