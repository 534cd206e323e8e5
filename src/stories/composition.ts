/*
 * Describes the texts and stickers of a story, makes new ones at random places and flattens them
 * with a drawing into one picture. Texts and stickers are plain data until `composePicture` paints
 * them; the drawing is a canvas already. Both kinds of element take their ids from one counter, so
 * no id is given twice while the module is loaded.
 */
import { i18n } from '@/locales/i18n'

// What a story is composed of. Places and sizes are in pixels of a canvas that is shown smaller where there is less room.

export const canvasWidth = 375
export const canvasHeight = 667

/**
 * `x` and `y` are the top left corner of a box; the text is drawn around the middle of it.
 */
export interface QuibTextElement {
  id: string
  content: string
  x: number
  y: number
  width: number
  height: number
  font: string
  color: string
  size: number
}

/**
 * Unlike a text, a sticker has no box: it is drawn and turned around the point `x`, `y` itself.
 */
export interface QuibSticker {
  id: string
  emoji: string
  x: number
  y: number
  size: number
  /** in degrees */
  rotation: number
}

export const storyTools = [
  { name: 'text', icon: 'ph-text-t-bold', label: 'Add Text' },
  { name: 'draw', icon: 'ph-pencil-bold', get label() { return i18n.ts._quibs.draw } },
  { name: 'sticker', icon: 'ph-smiley-bold', label: 'Stickers' },
] as const
export type StoryTool = typeof storyTools[number]

const fonts: Record<string, string | undefined> = { arial: 'Arial', helvetica: 'Helvetica', times: 'Times', courier: 'Courier' }
/**
 * An unknown key gives Arial. The check for own keys keeps one such as 'constructor' from finding
 * what every object inherits.
 */
export const fontName = (key: string) => (Object.hasOwn(fonts, key) ? fonts[key] : undefined) ?? 'Arial'

export const textColors = ['#ffffff', '#ff0000', '#00ff00', '#0000ff', '#ffff00', '#ff00ff', '#00ffff', '#ffa500', '#800080', '#ffc0cb']

export const stickerCategories = {
  emojis: { label: 'Emojis', emojis: ['😀', '😂', '😍', '🤔', '😎', '🥳', '😴', '🤯'] },
  hearts: { label: 'Hearts', emojis: ['❤️', '💛', '💚', '💙', '💜', '🖤', '🤍', '🤎'] },
  stars: { label: 'Stars', emojis: ['⭐', '🌟', '✨', '💫', '🌠', '🎇', '🎆', '🌈'] },
}

let lastId = 0
/** The time in milliseconds; of two elements made in the same one, the second gets the next. */
function newElementId(): string {
  // Two elements made at 1000 get 1000 and 1001, and a clock that is set back can't repeat an id.
  lastId = Math.max(Date.now(), lastId + 1)
  return String(lastId)
}

const between = (from: number, to: number) => from + Math.random() * (to - from)

/**
 * The middle of the box lands between 150 and 325 across and between 75 and 642 down, so it's on
 * the canvas even where the box reaches over the edge.
 */
export function newText(content: string, color: string): QuibTextElement {
  return {
    id: newElementId(),
    content,
    x: between(50, 225),
    y: between(50, 617),
    width: 200,
    height: 50,
    font: 'arial',
    color,
    size: 24,
  }
}

export function newSticker(emoji: string): QuibSticker {
  return { id: newElementId(), emoji, x: between(25, 350), y: between(25, 642), size: 32, rotation: 0 }
}

/** Draws all of it into one picture; fails with a text for people. */
export async function composePicture(texts: readonly QuibTextElement[], stickers: readonly QuibSticker[], drawing: HTMLCanvasElement): Promise<Blob> {
  const canvas = Object.assign(document.createElement('canvas'), { width: canvasWidth, height: canvasHeight })
  const context = canvas.getContext('2d')
  if (!context)
    throw new CompositionError('Failed to initialize canvas. Please try again.')
  context.fillStyle = '#000000'
  context.fillRect(0, 0, canvasWidth, canvasHeight)
  // Holds for the stickers too, as `save` and `restore` below keep it.
  context.textAlign = 'center'
  for (const { content, x, y, width, height, font, color, size } of texts) {
    context.fillStyle = color
    context.font = `${size}px ${fontName(font)}`
    context.fillText(content, x + width / 2, y + height / 2)
  }
  for (const { emoji, x, y, size, rotation } of stickers) {
    // Moving and turning add up on a canvas, so without this pair each sticker would be placed
    // relative to the one before.
    context.save()
    context.translate(x, y)
    context.rotate(rotation * Math.PI / 180)
    context.font = `${size}px Arial`
    context.fillText(emoji, 0, 0)
    context.restore()
  }
  // Comes last, so that strokes lie over texts and stickers. It isn't scaled: the drawing has to
  // be of the canvas size above to fit.
  context.drawImage(drawing, 0, 0)
  const picture = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve))
  if (!picture)
    throw new CompositionError('Failed to process image. Please try again.')
  return picture
}

export class CompositionError extends Error {}
