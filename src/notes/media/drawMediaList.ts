import type { VNode } from 'vue'
import type { DriveFile } from '@/core/api/records/drive'
import { defineAsyncComponent, h } from 'vue'
import { isCovered, setCovered } from './covers'
import { drawMediaImage } from './drawMediaImage'
import { isShownImage, isShownVideo } from './mediaKinds'
import './media.css'

// Most notes with files have pictures only.
const OvMediaBanner = defineAsyncComponent(() => import('./OvMediaBanner.vue'))
const OvMediaVideo = defineAsyncComponent(() => import('./OvMediaVideo.vue'))

interface MediaListProps {
  mediaList: readonly DriveFile[]
  /** shows the pictures themselves, not their thumbnails */
  raw?: boolean
  /** in a chat bubble */
  inDm?: boolean
}

const isTile = ({ type }: DriveFile) => isShownImage(type) || isShownVideo(type)

/** The files of a note: what can be seen in a grid, the rest above it. */
export function drawMediaList({ mediaList, raw, inDm }: MediaListProps): VNode {
  const tiles = mediaList.filter(isTile)
  const others = mediaList.filter(file => !isTile(file))
  return h('div', { class: 'media' }, [
    ...others.map(media => h(OvMediaBanner, { key: media.id, media })),
    ...tiles.length ? [drawGrid()] : [],
  ])

  function drawGrid() {
    const onClick = (event: MouseEvent) => answerClick(event, tiles)
    return h('div', { 'key': 'grid', 'class': ['media-grid', { inDm }], 'data-count': tiles.length, onClick }, tiles.map(file =>
      isShownVideo(file.type) ? h(OvMediaVideo, { key: file.id, class: 'media-tile', video: file }) : drawMediaImage(file, raw)))
  }
}

/** Whoever presses again while its code is on its way gets one viewer. */
let isViewerComing = false

/** A picture is a link with a button to cover it, or has a cover to take away. */
function answerClick(event: MouseEvent, files: readonly DriveFile[]): void {
  const target = event.target as Element
  const id = target.closest<HTMLElement>('[data-file]')?.dataset.file
  const file = files.find(file => file.id === id)
  const isButton = target.closest('button')
  // With a key held down, a link is the browser's.
  if (!file || (!isButton && (event.ctrlKey || event.metaKey || event.shiftKey || event.altKey)))
    return
  event.preventDefault()
  if (isButton)
    setCovered(file, !isCovered(file))
  else if (!isViewerComing)
    openViewer(file, files, event.currentTarget as HTMLElement)
}

async function openViewer(file: DriveFile, files: readonly DriveFile[], grid: HTMLElement): Promise<void> {
  isViewerComing = true
  const { openPhotoViewer } = await import('./photoViewer').finally(() => isViewerComing = false)
  // Turning to the next picture must not uncover one that is covered.
  const shown = files.filter(other => isShownImage(other.type) && !isCovered(other))
  openPhotoViewer(shown, shown.indexOf(file), ({ id }) => grid.querySelector<HTMLElement>(`[data-file="${CSS.escape(id)}"] img`))
}
