/** What browsers can show or play. Anything else is offered as a download. */
const playableTypes = new Set([
  'image/png',
  'image/gif',
  'image/jpeg',
  'image/webp',
  'image/apng',
  'image/bmp',
  'image/tiff',
  'image/x-icon',
  'image/avif',
  'audio/opus',
  'video/ogg',
  'audio/ogg',
  'application/ogg',
  'video/quicktime',
  'video/mp4',
  'audio/mp4',
  'video/x-m4v',
  'audio/x-m4a',
  'video/3gpp',
  'video/3gpp2',
  'video/mpeg',
  'audio/mpeg',
  'video/webm',
  'audio/webm',
  'audio/aac',
  'audio/x-flac',
  'audio/vnd.wave',
])

export function isShownImage(type: string): boolean {
  // SVG isn't in the set, so it has to be let in by name.
  return type === 'image/svg+xml' || (type.startsWith('image') && playableTypes.has(type))
}

export function isShownVideo(type: string): boolean {
  // The prefix matters as well: `application/ogg` is in the set, yet counts as no video.
  return type.startsWith('video') && playableTypes.has(type)
}

export function isAudio(type: string): boolean {
  // The set isn't asked here: `audio/flac` passes though only `audio/x-flac` is listed.
  return type.startsWith('audio') && type !== 'audio/midi'
}
