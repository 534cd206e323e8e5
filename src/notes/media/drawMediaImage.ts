/*
 * Draws one tile of the media grid. A covered file gets its blurhash under a button that takes the
 * cover away, and its name, link and picture address stay out of the tile; any other file gets a
 * link around the picture and a button to hide it. Both forms carry the file's id in `data-file`,
 * by which the list finds the record for a click.
 */
import type { VNode } from 'vue'
import type { DriveFile } from '@/core/api/records/drive'
import { h } from 'vue'
import { shownImageUrl } from '@/core/instance/mediaProxy'
import { $store } from '@/core/stores/preferences'
import { safeWebAddress } from '@/core/text/links'
import { drawImgWithBlurhash } from '@/ui/display/drawImgWithBlurhash'
import { isCovered } from './covers'
import { drawHideButton } from './drawHideButton'
import { drawSensitiveCover } from './drawSensitiveCover'

/** A picture of a note, or the cover over it. `OvMediaList` answers the clicks on both. */
export function drawMediaImage(image: DriveFile, raw = false): VNode {
  const { id, name, type, url, blurhash, comment, properties: { width, height } } = image
  if (isCovered(image)) {
    return h('div', { 'key': id, 'class': 'media-tile covered', 'data-file': id }, [
      drawImgWithBlurhash({ hash: blurhash, title: comment }),
      drawSensitiveCover(),
    ])
  }
  // Without both sizes the ratio is null, which also avoids dividing by 0; 1600 by 900 gives about
  // 1.78.
  const picture = drawImgWithBlurhash({
    src: sourceOf(image, raw),
    hash: blurhash,
    alt: comment,
    title: comment,
    cover: false,
    ratio: width && height ? width / height : null,
  })
  return h('div', { 'key': id, 'class': 'media-tile', 'data-file': id }, [
    h('a', { href: safeWebAddress(url), title: name, target: '_blank', rel: 'noopener' }, type === 'image/gif'
      ? [picture, h('span', { class: 'gif' }, 'GIF')]
      : [picture]),
    drawHideButton(),
  ])
}

const { loadRawImages } = $store.reactiveState

/**
 * Either `raw` or the preference is enough to get the file itself instead of its thumbnail.
 */
function sourceOf({ url, thumbnailUrl }: DriveFile, raw: boolean): string | undefined {
  return raw || loadRawImages.value ? safeWebAddress(url) : shownImageUrl(safeWebAddress(thumbnailUrl))
}
