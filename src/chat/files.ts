/*
 * Works out how an attachment is shown: its size in words, its icon, and the space to hold for a
 * picture. The functions keep no state and don't depend on each other.
 */
import type { DriveFile } from '@/core/api/records/drive'

const units = ['B', 'KB', 'MB', 'GB']

/** `1.5 KB`, `1 MB` */
export function sizeText(bytes: number): string {
  // This catches NaN too, which the limits below would let through.
  if (!bytes)
    return '0 B'
  // 1536 gives a logarithm of about 1.58, so power 1 and `1.5 KB`. The limits keep the index
  // within `units`.
  const power = Math.min(Math.max(Math.floor(Math.log(bytes) / Math.log(1024)), 0), units.length - 1)
  return `${(bytes / 1024 ** power).toFixed(1).replace('.0', '')} ${units[power]}`
}

/**
 * The first row that matches wins, so their order counts: `text/html` is text before its ending
 * can make it code.
 */
const icons: [icon: string, type: RegExp, extension?: RegExp][] = [
  ['ph-file-pdf-bold', /pdf/, /^pdf$/],
  ['ph-file-doc-bold', /word/, /^docx?$/],
  ['ph-file-xls-bold', /sheet/, /^xlsx?$/],
  ['ph-file-ppt-bold', /powerpoint/, /^pptx?$/],
  ['ph-file-zip-bold', /zip|rar|7z/],
  ['ph-file-text-bold', /text/, /^txt$/],
  ['ph-file-code-bold', /code/, /^(?:js|ts|html|css|json|xml)$/],
]

export function attachmentIcon({ name, type }: Pick<DriveFile, 'name' | 'type'>): string {
  const [mime, extension] = [type.toLowerCase(), name.slice(name.lastIndexOf('.') + 1).toLowerCase()]
  return icons.find(([, types, extensions]) => types.test(mime) || extensions?.test(extension))?.[0] ?? 'ph-file-bold'
}

/**
 * In pixels, and for the height as it's shown, after any turn.
 */
const highest = 320

/** The place that a picture takes, before it's there; an orientation of 5 and above is a quarter turn. */
export function pictureSize({ properties }: Pick<DriveFile, 'properties'>): { width: string, aspectRatio: number } | undefined {
  const { width, height, orientation = 1 } = properties ?? {}
  if (!width || !height)
    return undefined
  const aspectRatio = orientation >= 5 ? height / width : width / height
  // A picture of 400 × 200 with a quarter turn has the ratio 0.5: the smaller of 200 and 320 × 0.5
  // is 160.
  return { width: `${Math.round(Math.min(orientation >= 5 ? height : width, highest * aspectRatio))}px`, aspectRatio }
}
