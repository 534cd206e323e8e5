import PhotoSwipe from 'photoswipe'
import 'photoswipe/style.css'

export interface LightboxImage {
  src: string
  width: number
  height: number
  alt: string
}

/** Shows pictures over the whole window, one at a time, beginning with the one at `index`. */
export function openLightbox(images: LightboxImage[], index: number): void {
  new PhotoSwipe({ dataSource: images, index, bgOpacity: 1, padding: { top: 10, bottom: 10, left: 10, right: 10 } }).init()
}
