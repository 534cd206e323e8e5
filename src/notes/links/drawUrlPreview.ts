import type { VNode } from 'vue'
import { defineAsyncComponent, h } from 'vue'
import { safeWebAddress } from '@/core/text/links'
import { drawLinkCard } from './drawLinkCard'
import { embedOf } from './linkEmbed'
import { summaryOf } from './linkSummary'
import '@/core/input/guestFrames'

// Hardly any link has more to show than a card.
const ExpandableLink = defineAsyncComponent(() => import('./ExpandableLink.vue'))
const LiveStreamPlayer = defineAsyncComponent(() => import('./LiveStreamPlayer.vue'))

interface PreviewProps {
  url: string
  /** shows a status post as a whole at once */
  detail?: boolean
  compact?: boolean
}

/** What a link leads to: a card once its page has been summed up, or what can be played right here. */
export function drawUrlPreview(props: PreviewProps): VNode {
  const address = safeWebAddress(props.url)
  const page = address && drawPage(new URL(address), props)
  return h('div', { key: props.url, class: 'link-preview' }, page ? [page] : undefined)
}

function drawPage(link: URL, { detail, compact }: PreviewProps): VNode | undefined {
  const embed = embedOf(link)
  if (embed?.type === 'live')
    return h(LiveStreamPlayer, { url: link.href })
  if (embed?.type === 'spotify')
    return drawSpotifyPlayer(embed.src)
  const summary = summaryOf(link)
  if (embed || summary?.player?.url)
    return h(ExpandableLink, { link, summary, statusId: embed?.id, detail, compact })
  return summary ? drawLinkCard({ link, summary, compact }) : undefined
}

function drawSpotifyPlayer(src: string): VNode {
  return h('iframe', {
    class: 'spotify guest-frame',
    loading: 'lazy',
    src,
    sandbox: 'allow-scripts allow-same-origin allow-popups',
    allow: 'encrypted-media',
    title: 'Spotify',
    width: 300,
    height: 100,
  })
}
