/*
 * Opens a PhotoSwipe lightbox over a list of drive files. Each file becomes a slide with its
 * address, thumbnail, size and description, and the listeners that correct sizes and add controls
 * are attached before the viewer starts. From then on the viewer's own events drive everything: a
 * loaded picture can supply a missing size, and a change of slide updates the download link and
 * the description.
 */
import type PhotoSwipe from 'photoswipe'
import type { SlideData } from 'photoswipe'
import type { DriveFile } from '@/core/api/records/drive'
import { safeWebAddress } from '@/core/text/links'
import { i18n } from '@/locales/i18n'
import { createLightbox } from '@/ui/display/lightbox'
import './photoViewer.css'

/** Shows a note's pictures over the whole window, beginning with the one at `index`. */
export function openPhotoViewer(images: readonly DriveFile[], index: number, thumbnailOf: (image: DriveFile) => HTMLElement | null | undefined): void {
  const margin = window.innerWidth > 500 ? 32 : 0
  const viewer = createLightbox({
    dataSource: images.map(image => slideOf(image, thumbnailOf(image))),
    index,
    loop: false,
    padding: { top: margin, bottom: margin, left: margin, right: margin },
    imageClickAction: 'close',
    bgClickAction: 'toggle-controls',
    // A tap on the picture closes the viewer, as a click does; a tap beside it shows or hides the
    // controls.
    tapAction: (_, { target }) => {
      if (target instanceof HTMLImageElement)
        viewer.close()
      else
        viewer.element?.classList.toggle('pswp--ui-visible')
    },
  })
  takeSizesOfLoadedPictures(viewer)
  // Has to be attached before `init`, which sets up the interface and fires this event.
  viewer.on('uiRegister', () => addControls(viewer))
  viewer.init()
}

/** An orientation of 5 and above is a quarter turn. */
function slideOf({ url, thumbnailUrl, comment, properties }: DriveFile, thumbnail: HTMLElement | null | undefined): SlideData {
  const { width, height, orientation = 1 } = properties
  // A file stored as 4000 by 3000 with orientation 6 is shown upright, so its slide is 3000 by
  // 4000.
  const [shownWidth, shownHeight] = orientation >= 5 ? [height, width] : [width, height]
  return {
    src: safeWebAddress(url),
    msrc: safeWebAddress(thumbnailUrl),
    width: Number(shownWidth) || 0,
    height: Number(shownHeight) || 0,
    alt: comment ?? undefined,
    element: thumbnail ?? undefined,
    thumbCropped: true,
  }
}

function takeSizesOfLoadedPictures(viewer: PhotoSwipe): void {
  viewer.on('loadComplete', ({ slide, content }) => {
    const { data, element } = content
    // Only slides whose width came out as 0 are measured; a `naturalWidth` of 0 means there is no
    // decoded picture to measure.
    if (data.width || !(element instanceof HTMLImageElement) || !element.naturalWidth)
      return
    data.width = element.naturalWidth
    data.height = element.naturalHeight
    // The slide was laid out with the size of 0, so it's built again with the new one.
    viewer.refreshSlideContent(slide.index)
  })
}

function addControls(viewer: PhotoSwipe): void {
  viewer.ui!.registerElement({
    name: 'download',
    order: 9,
    isButton: true,
    tagName: 'a',
    title: i18n.ts.download,
    html: '<svg class="pswp__icn" viewBox="0 0 32 32" aria-hidden="true"><path d="M20.5 14.3 17.1 18V10h-2.2v7.9l-3.4-3.6L10 16l6 6.1 6-6.1ZM23 23H9v2h14Z" /></svg>',
    onInit(element) {
      const link = element as HTMLAnchorElement
      link.download = ''
      link.target = '_blank'
      link.rel = 'noopener'
      // One link serves all slides, so its address has to follow the current one.
      viewer.on('change', () => link.href = viewer.currSlide!.data.src ?? '')
    },
  })
  viewer.ui!.registerElement({
    name: 'altText',
    appendTo: 'wrapper',
    onInit(element) {
      // A picture without a description empties the element, so the previous text doesn't linger.
      viewer.on('change', () => element.textContent = viewer.currSlide!.data.alt?.trim() ?? '')
      // It may be long: scrolling and selecting in it isn't meant for the viewer.
      for (const type of ['wheel', 'click', 'pointerdown', 'pointermove', 'pointerup', 'pointercancel'])
        element.addEventListener(type, event => event.stopPropagation(), { passive: true })
    },
  })
}
