import type { VNode } from 'vue'
import { h } from 'vue'
import { paintWhenNear } from './blurhashPainter'
import './blurhash.css'

interface ImageProps {
  src?: string | null
  hash?: string | null
  alt?: string | null
  title?: string | null
  /** the placeholder's resolution, in pixels a side */
  size?: number
  cover?: boolean
  /** Width to height of a picture that is shown whole: its placeholder fills the room beside it. */
  ratio?: number | null
}

/**
 * A picture over a soft placeholder of its colours. The placeholder is put there as the picture comes near the view,
 * and goes once it has loaded: a long timeline holds hundreds.
 */
export function drawImgWithBlurhash({ src, hash, alt, title, size, cover = true, ratio }: ImageProps): VNode {
  return h('div', {
    // Another hash means another picture; another address alone may be a larger copy of the same.
    'key': hash ?? undefined,
    'class': ['ov-blurhash', { cover, framed: ratio }],
    'style': ratio ? { '--ratio': ratio } : undefined,
    'title': title ?? undefined,
    'data-blurhash': hash || undefined,
    'data-size': size,
    'onVnodeMounted': hash ? paintWhenNear : undefined,
  }, src
    ? [h('img', { loading: 'lazy', decoding: 'async', src, alt: alt ?? '', title: title ?? undefined, onLoad })]
    : undefined)
}

function onLoad({ currentTarget }: Event): void {
  const image = currentTarget as HTMLImageElement
  const box = image.parentElement!
  box.setAttribute('data-loaded', '')
  if (!box.classList.contains('framed'))
    box.querySelector('canvas')?.remove()
}
