/**
 * Chooses an icon name by MIME type, from the general kinds to a list of archive types that must
 * match exactly. Whatever fits nowhere gets the plain file icon.
 */
const archives = [
  'application/zip',
  'application/x-cpio',
  'application/x-bzip',
  'application/x-bzip2',
  'application/java-archive',
  'application/x-rar-compressed',
  'application/x-tar',
  'application/gzip',
  'application/x-7z-compressed',
]

/** The icon that stands for a file of this MIME type. */
export function fileIcon(type: string): string {
  if (type.startsWith('image/'))
    return 'ph-file-image-bold'
  if (type.startsWith('video/'))
    return 'ph-file-video-bold'
  if (type.startsWith('audio/'))
    return 'ph-file-audio-bold'
  // Has to come before the check for `text/`: 'text/csv' would otherwise get the icon of plain
  // text.
  if (type.endsWith('/csv'))
    return 'ph-file-csv-bold'
  if (type.endsWith('/pdf'))
    return 'ph-file-pdf-bold'
  if (type.startsWith('text/'))
    return 'ph-file-text-bold'
  return archives.includes(type) ? 'ph-file-zip-bold' : 'ph-file-bold'
}
