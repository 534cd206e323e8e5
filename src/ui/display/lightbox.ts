import PhotoSwipe from 'photoswipe'
import { claimZIndex } from '@/core/popups/popupLayer'
import 'photoswipe/style.css'

/** Shows one picture over the whole window. */
export function openLightbox(picture: { src: string, width: number, height: number, alt: string }): void {
  const lightbox = new PhotoSwipe({ dataSource: [picture], bgOpacity: 1, padding: { top: 10, bottom: 10, left: 10, right: 10 } })
  lightbox.on('afterInit', () => lightbox.element!.style.zIndex = String(claimZIndex('middle')))
  lightbox.init()
}
