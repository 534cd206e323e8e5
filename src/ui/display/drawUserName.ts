/*
 * Draws a user's name, with emoji where it may hold some, followed by their badges. The name and
 * its emojis come from `asTheyAre`, whereas the badges are read from the user as given.
 */
import type { VNode } from 'vue'
import type { UserLite } from '@/core/api/records/user'
import { h } from 'vue'
import { asTheyAre } from '@/core/account/account'
import { asText } from '@/core/text/asText'
import { i18n } from '@/locales/i18n'
import { drawEmojiText } from '../emoji/drawEmojiText'
import { mayHoldEmoji } from '../emoji/emojiText'
import './userName.css'

interface UserNameProps {
  user: Pick<UserLite, 'name' | 'username' | 'emojis' | 'isVerified' | 'isOG' | 'isTranslator'> & { id?: string }
  nowrap?: boolean
}

/** What somebody calls themselves, with their badges. */
export function drawUserName({ user, nowrap }: UserNameProps): VNode {
  const shown = asTheyAre(user)
  // An empty name falls back to the username as well.
  const name = asText(shown.name) || asText(shown.username)
  // A name without emoji skips the parsing and becomes a plain text child.
  const text = h('span', { class: 'ov-user-name' }, mayHoldEmoji(name) ? drawEmojiText({ text: name, customEmojis: shown.emojis }) : name)
  const badges = badgesOf(user)
  // The wrapper exists only if there are badges, so `nowrap` has no effect on a bare name.
  return badges.length ? h('span', { class: { _ellipsis: nowrap } }, [text, ...badges]) : text
}

/**
 * Verified outranks OG: who is both gets only the first badge. The translator's badge is added
 * independently.
 */
function badgesOf({ isVerified, isOG, isTranslator }: UserNameProps['user']): VNode[] {
  const badges: VNode[] = []
  if (isVerified)
    badges.push(drawBadge('ph-circle-wavy-check-bold', i18n.ts.verified))
  else if (isOG)
    badges.push(drawBadge('ph-flower-lotus-bold', 'OG'))
  if (isTranslator)
    badges.push(drawBadge('ph-translate-bold'))
  return badges
}

/**
 * Without a title, the icon gets no role or label either.
 */
function drawBadge(icon: string, title?: string): VNode {
  return h('i', { 'class': icon, title, 'role': title && 'img', 'aria-label': title })
}
