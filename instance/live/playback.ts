import type { Content } from '../http/http'
import type { World } from '../world'

/** The picture of who is live, as a playlist and its pieces. A stream without a camera shows a sample. */
export async function livePicture({ broadcasts }: World, path: string): Promise<Content | undefined> {
  const broadcast = broadcasts.get(path.split(/[./]/)[0]!)
  if (broadcast)
    return broadcast.fileAt(path)
  return path.endsWith('.m3u8') ? { type: 'application/vnd.apple.mpegurl', body: playlistAt(Date.now()) } : undefined
}

/** Seconds of each piece of the sample: `sea0.mpegts` to `sea3.mpegts`. */
const pieceTime = 2
const pieces = 4
const listed = 4

/** Without an end: the sample begins again and again. */
function playlistAt(now: number): string {
  const latest = Math.floor(now / 1000 / pieceTime)
  const first = latest - listed + 1
  return [
    '#EXTM3U',
    '#EXT-X-VERSION:3',
    `#EXT-X-TARGETDURATION:${pieceTime}`,
    `#EXT-X-MEDIA-SEQUENCE:${first}`,
    `#EXT-X-DISCONTINUITY-SEQUENCE:${Math.floor((first + pieces - 1) / pieces)}`,
    ...Array.from({ length: listed }, (_, index) => first + index).flatMap(number => [
      ...number % pieces === 0 ? ['#EXT-X-DISCONTINUITY'] : [],
      `#EXTINF:${pieceTime}.0,`,
      `sea${number % pieces}.mpegts`,
    ]),
    '',
  ].join('\n')
}
