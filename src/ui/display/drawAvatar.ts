import type { VNode } from 'vue'
import type { AvatarDecorationPlacement, UserLite } from '@/core/api/records/user'
import { h } from 'vue'
import { asTheyAre } from '@/core/account/account'
import { shownImageUrl } from '@/core/instance/mediaProxy'
import { appLink } from '@/core/router/appLink'
import { $store } from '@/core/stores/preferences'
import { formatAcct } from '@/core/text/acct'
import { i18n } from '@/locales/i18n'
import { averageColor } from './blurhashColor'
import OvUserOnlineIndicator from './OvUserOnlineIndicator.vue'
import { userPagePath } from './userPaths'
import '@/core/input/directives/userPreview'
import './avatar.css'

interface AvatarProps {
  user: UserLite
  /** width and height in pixels, where no style sets them */
  size?: number
  disableLink?: boolean
  disablePreview?: boolean
  showIndicator?: boolean
  /** drawn instead of the user's own */
  decorations?: AvatarDecorationPlacement[]
  disableDecorations?: boolean
}

/** How far a decoration may be moved, in its own sizes, and how many somebody can wear: more would cover other people's screens. */
export const farthestOffset = 0.25
const mostDecorations = 16

const fallback = '/static-assets/user-unknown.png'

/** Somebody's picture, which leads to their page. */
export function drawAvatar(props: AvatarProps): VNode {
  const { user, size, disableLink } = props
  const { avatarUrl, avatarBlurhash, avatarDecorations } = asTheyAre(user)
  const acct = formatAcct(user)
  const src = shownImageUrl(avatarUrl) || fallback

  const layers = [h('img', { src, alt: i18n.t('avatarOf', { user: acct }), decoding: 'async' })]
  if (props.showIndicator)
    layers.push(h(OvUserOnlineIndicator, { class: 'ov-avatar-indicator', user }))
  if (!props.disableDecorations)
    layers.push(...(props.decorations ?? avatarDecorations ?? []).slice(0, mostDecorations).map(drawDecoration))

  return h(disableLink ? 'span' : 'a', {
    'class': ['ov-avatar', { square: $store.state.squareAvatars, cat: user.isCat, live: user.isLive }],
    'style': size || user.isCat
      ? { width: size && `${size}px`, height: size && `${size}px`, color: avatarBlurhash && averageColor(avatarBlurhash) }
      : undefined,
    'title': acct,
    'data-user-preview': props.disablePreview ? undefined : user.id,
    ...(!disableLink && appLink(userPagePath(user))),
  }, layers)
}

const shift = (offset: number) => `${Math.max(-farthestOffset, Math.min(offset, farthestOffset)) * 100}%`

function drawDecoration({ url, angle = 0, flipH = false, offsetX = 0, offsetY = 0 }: AvatarDecorationPlacement): VNode {
  return h('img', {
    class: 'ov-avatar-decoration',
    src: shownImageUrl(url),
    style: {
      rotate: angle ? `${angle * 360}deg` : undefined,
      scale: flipH ? '-1 1' : undefined,
      translate: offsetX || offsetY ? `${shift(offsetX)} ${shift(offsetY)}` : undefined,
    },
    alt: '',
  })
}
