/*
 * Draws a user's picture with its optional indicator and decorations, inside a link to their page
 * or a plain span. The picture and decorations come from `asTheyAre`, the id and flags from the
 * user as given. A click follows the link, goes to the caller's handler or opens the picture
 * large, depending on the props.
 */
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
import { userDisplayName, userPagePath } from './userPaths'
import '@/core/input/directives/userPreview'
import './avatar.css'

interface AvatarProps {
  user: UserLite
  /** the link's target */
  target?: string
  /** width and height in pixels, where no style sets them */
  size?: number
  /**
   * Gives a span instead of a link; `onClick` is used only then.
   */
  disableLink?: boolean
  disablePreview?: boolean
  showIndicator?: boolean
  /** drawn instead of the user's own */
  decorations?: AvatarDecorationPlacement[]
  disableDecorations?: boolean
  /**
   * Takes the place of both the link's click and `onClick`.
   */
  showPfPOnClick?: boolean
  /** hears of clicks on a picture without a link */
  onClick?: (event: MouseEvent) => void
}

/** How far a decoration may be moved, in its own sizes, and how many somebody can wear: more would cover other people's screens. */
export const farthestOffset = 0.25
const mostDecorations = 16

/**
 * Also stands in for an empty address, hence `||` where it is used.
 */
const fallback = '/static-assets/user-unknown.png'

/** Somebody's picture, which leads to their page. */
export function drawAvatar(props: AvatarProps): VNode {
  const { user, target, size, disableLink, onClick } = props
  const { avatarUrl, avatarBlurhash, avatarDecorations } = asTheyAre(user)
  const acct = formatAcct(user)
  const src = shownImageUrl(avatarUrl) || fallback

  const layers = [h('img', { src, alt: i18n.t('avatarOf', { user: acct }), decoding: 'async' })]
  if (props.showIndicator)
    layers.push(h(OvUserOnlineIndicator, { class: 'ov-avatar-indicator', user }))
  // An empty `decorations` list still replaces the user's own, since only null and undefined fall
  // through.
  if (!props.disableDecorations)
    layers.push(...(props.decorations ?? avatarDecorations ?? []).slice(0, mostDecorations).map(drawDecoration))

  // The order of the spreads matters: a later `onClick` overrides an earlier one. The average
  // colour is set only along with a size or for a cat.
  return h(disableLink ? 'span' : 'a', {
    'class': ['ov-avatar', { square: $store.state.squareAvatars, cat: user.isCat, live: user.isLive }],
    'style': size || user.isCat
      ? { width: size && `${size}px`, height: size && `${size}px`, color: avatarBlurhash && averageColor(avatarBlurhash) }
      : undefined,
    'title': acct,
    'data-user-preview': props.disablePreview ? undefined : user.id,
    ...(disableLink ? { onClick } : { target, ...appLink(userPagePath(user)) }),
    ...(props.showPfPOnClick && { onClick: (event: MouseEvent) => openPicture(event, src, userDisplayName(user)) }),
  }, layers)
}

/**
 * Limits the offset before making it a percentage: 0.1 gives 10%, while 0.5 is cut to 25%.
 */
const shift = (offset: number) => `${Math.max(-farthestOffset, Math.min(offset, farthestOffset)) * 100}%`

/**
 * `angle` counts whole turns, so 0.25 becomes 90deg. Values that change nothing leave their style
 * unset.
 */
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

async function openPicture(event: MouseEvent, src: string, alt: string): Promise<void> {
  // Has to happen before the first `await`, while the event is still being dispatched, and before
  // the check for a double click, whose second click would otherwise follow the link.
  event.preventDefault()
  event.stopPropagation()
  // One picture for a double click.
  if (event.detail > 1)
    return
  // The lightbox is loaded only when somebody first opens a picture.
  const { openLightbox } = await import('./lightbox')
  openLightbox({ src, width: 320, height: 320, alt })
}
