import type { PhotoSwipeOptions } from 'photoswipe'
import PhotoSwipe from 'photoswipe'
import { effectScope, shallowRef } from 'vue'
import { claimZIndex } from '@/core/popups/popupLayer'
import { mainRouter } from '@/core/router/mainRouter'
import { i18n } from '@/locales/i18n'
import { useModalFocus } from '../overlays/useModalFocus'
import 'photoswipe/style.css'

/** A viewer for pictures over the whole window. It goes when the page below does. */
export function createLightbox(options: PhotoSwipeOptions): PhotoSwipe {
  const lightbox = new PhotoSwipe({ bgOpacity: 1, ...options })
  const close = () => lightbox.close()
  // It has no other picture before it's open.
  const goTo = lightbox.goTo.bind(lightbox)
  lightbox.goTo = index => lightbox.opener.isOpen ? goTo(index) : lightbox.on('openingAnimationEnd', () => goTo(index))
  // Zoomed on its way in or out, it would never get there.
  const toggleZoom = lightbox.toggleZoom.bind(lightbox)
  lightbox.toggleZoom = () => void (lightbox.opener.isOpen && toggleZoom())
  const scope = effectScope(true)
  lightbox.on('afterInit', () => {
    lightbox.element!.style.zIndex = String(claimZIndex('middle'))
    lightbox.element!.ariaModal = 'true'
    lightbox.element!.ariaLabel = i18n.ts.images
    mainRouter.once('change', close)
    scope.run(() => useModalFocus(shallowRef(lightbox.element!), () => true, close))
  })
  lightbox.on('destroy', () => {
    scope.stop()
    mainRouter.off('change', close)
  })
  return lightbox
}

/** Shows one picture. */
export function openLightbox(picture: { src: string, width: number, height: number, alt: string }): void {
  createLightbox({ dataSource: [picture], padding: { top: 10, bottom: 10, left: 10, right: 10 } }).init()
}
