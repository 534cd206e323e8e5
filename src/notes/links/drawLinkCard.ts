/*
 * Draws the summary of a page as one large link with a picture, title, shortened description and
 * site name. Parts the summary lacks are left out, and a play button lies on the picture when the
 * caller can play the page.
 */
import type { VNode } from 'vue'
import type { UrlSummary } from '@/core/api/records/urlSummary'
import { h } from 'vue'
import { appLink } from '@/core/router/appLink'
import { $store } from '@/core/stores/preferences'
import { asText } from '@/core/text/asText'
import { safeWebAddress } from '@/core/text/links'
import { i18n } from '@/locales/i18n'
import { internalPath } from '../markup/internalPath'
import './linkPreview.css'

interface LinkCardProps {
  link: URL
  summary: UrlSummary
  compact?: boolean
  /** for pages with something to play */
  onPlay?: () => void
}

/** A page in short. All of it comes from that page: texts stay texts, and pictures are only pictures. */
export function drawLinkCard({ link, summary, compact, onPlay }: LinkCardProps): VNode {
  const title = asText(summary.title)
  const description = asText(summary.description)
  const sitename = asText(summary.sitename)
  // Without a usable thumbnail there is no play button either, as it is drawn inside the picture's
  // box.
  const thumbnail = safeWebAddress(summary.thumbnail)
  const icon = safeWebAddress(summary.icon)
  const appearing = $store.state.animation
  return h('a', { ...targetOf(link), class: ['link-card', { compact, appearing }], title: link.href }, [
    thumbnail && h('div', { class: 'thumbnail' }, [
      h('img', { loading: 'lazy', decoding: 'async', src: thumbnail, alt: '' }),
      onPlay && drawPlayButton(onPlay),
    ].filter(Boolean)),
    h('div', { class: 'words' }, [
      h('strong', { class: '_ellipsis', title }, title),
      description && h('p', { title: description }, beginningOf(description)),
      h('footer', { class: '_ellipsis', title: sitename }, [
        icon && h('img', { loading: 'lazy', src: icon, alt: '' }),
        ` ${sitename}`,
      ].filter(Boolean)),
    ].filter(Boolean)),
  ].filter(Boolean))
}

/**
 * Pages of the app itself open through its router, all others in a new tab that gets no hold on
 * this window.
 */
function targetOf(link: URL) {
  const path = internalPath(link)
  return path ? appLink(path) : { href: link.href, target: '_blank', rel: 'nofollow noopener' }
}

function drawPlayButton(play: () => void): VNode {
  const label = i18n.ts.enablePlayer
  const onClick = (event: Event) => {
    // The button lies inside the card's link: without this, a click would also follow the link,
    // and handlers further out would see it.
    event.preventDefault()
    event.stopPropagation()
    play()
  }
  return h('button', { 'class': '_button', 'type': 'button', 'title': label, 'aria-label': label, onClick }, [
    h('i', { class: 'ph-play-bold' }),
  ])
}

function beginningOf(description: string): string {
  // The lookahead asks for one more character: 85 stay whole, 86 become 85 and an ellipsis. The
  // flag u keeps surrogate pairs together, and s lets line breaks count.
  const [beginning] = /^.{85}(?=.)/su.exec(description) ?? []
  return beginning ? `${beginning}…` : description
}
