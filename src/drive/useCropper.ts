import type { Cropper, CropperSelection } from 'cropperjs'
import type { ShallowRef } from 'vue'
import { colord } from 'colord'
import { onBeforeUnmount, ref } from 'vue'
import { useResize } from '@/core/input/useResize'
import { useRuns } from '@/core/useRuns'
import { i18n } from '@/locales/i18n'

type ElementRef<E extends HTMLElement> = Readonly<ShallowRef<E | null>>

const longestSide = 2048

/** Lets people select a part of a picture, in one shape, and cuts it out. The frame holds the picture, the stage the frame. */
export function useCropper(
  aspectRatio: number,
  stage: ElementRef<HTMLElement>,
  frame: ElementRef<HTMLElement>,
  picture: ElementRef<HTMLImageElement>,
) {
  /** `sending` is the caller's: the selection stays as it is meanwhile */
  const state = ref<'loading' | 'failed' | 'ready' | 'sending'>('loading')
  let cropper: Cropper | undefined
  let scale = 1
  const starts = useRuns()

  /** To be called when the picture has loaded. */
  async function start() {
    const isLate = starts.begin()
    state.value = 'loading'
    try {
      const [{ default: Cropper }] = await Promise.all([import('cropperjs'), grown(stage.value!)])
      if (isLate() || !picture.value || !stage.value)
        return
      cropper?.destroy()
      const { naturalWidth, naturalHeight } = picture.value
      scale = Math.min(stage.value.clientWidth / naturalWidth, stage.value.clientHeight / naturalHeight)

      // Exactly as large as the picture, so that nothing beside it can be selected.
      const [width, height] = [naturalWidth * scale, naturalHeight * scale]
      Object.assign(frame.value!.style, { width: `${width}px`, height: `${height}px` })
      cropper = new Cropper(picture.value, { template: templateFor(aspectRatio) })
      const image = cropper.getCropperImage()!
      await image.$ready(() => image.$center('contain'))
      if (isLate())
        return
      const selection = cropper.getCropperSelection()!
      selectMost(selection, width, height)
      // What is larger than its frame is refused, and a dialog that still grows measures smaller than it is.
      while (!selection.width && !isLate()) {
        await new Promise(requestAnimationFrame)
        selectMost(selection, width, height)
      }
      paint(selection)
      state.value = 'ready'
    }
    catch (error) {
      // The one that has taken its place may do better.
      if (isLate())
        return
      console.error('The picture could not be shown:', error)
      state.value = 'failed'
    }
  }

  /** Begins with as much of the picture as the shape allows. */
  function selectMost(selection: CropperSelection, width: number, height: number) {
    // Browsers draw the frame in steps, and a selection that is a hair wider would be refused.
    const selectedWidth = Math.floor(10 * Math.min(width, height * aspectRatio)) / 10
    const selectedHeight = selectedWidth / aspectRatio
    selection.$change((width - selectedWidth) / 2, (height - selectedHeight) / 2, selectedWidth, selectedHeight)
  }

  async function cut(type: string): Promise<Blob> {
    const selection = cropper!.getCropperSelection()!
    const shrink = Math.min(1, longestSide * scale / Math.max(selection.width, selection.height))
    const canvas = await selection.$toCanvas({ width: selection.width / scale * shrink })
    const blob = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, type, 0.9))
    if (!blob)
      throw new Error(i18n.ts.somethingHappened)
    return blob
  }

  // A phone may be turned meanwhile.
  useResize(stage, () => cropper && state.value !== 'sending' && start())

  onBeforeUnmount(() => cropper?.destroy())

  return { state, start, cut }
}

function templateFor(aspectRatio: number): string {
  const edges = ['n', 'e', 's', 'w', 'ne', 'nw', 'se', 'sw']
  return `
    <cropper-canvas background>
      <cropper-image></cropper-image>
      <cropper-shade hidden></cropper-shade>
      <cropper-selection movable resizable outlined precise min-inset="0" aspect-ratio="${aspectRatio}">
        <cropper-grid role="grid" covered></cropper-grid>
        <cropper-handle action="move" plain></cropper-handle>
        ${edges.map(edge => `<cropper-handle action="${edge}-resize"></cropper-handle>`).join('')}
      </cropper-selection>
    </cropper-canvas>`
}

/** While the dialog grows into place, everything in it measures too small. */
async function grown(element: HTMLElement) {
  while (element.isConnected && Math.abs(element.getBoundingClientRect().width - element.offsetWidth) > 0.1)
    await new Promise(requestAnimationFrame)
}

function paint(selection: CropperSelection) {
  const accent = colord(getComputedStyle(document.documentElement).getPropertyValue('--accent')).toHex()
  for (const element of [selection, ...selection.querySelectorAll<CropperSelection>('[action$="-resize"]')])
    element.themeColor = accent
}
