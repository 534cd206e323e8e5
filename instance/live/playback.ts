/** Seconds of each piece of the sample: `live/sea0.mpegts` to `sea3.mpegts`. */
const pieceTime = 2
const pieces = 4
const listed = 4

/** A live playlist without an end: the sample begins again and again. What arrives from cameras isn't converted here. */
export function playlistAt(now: number): string {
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
      `/live/sea${number % pieces}.mpegts`,
    ]),
    '',
  ].join('\n')
}
