/** What somebody is listening to. */
export interface NowPlayingSong {
  isPlaying: boolean
  title: string
  artist: string
  album?: string
  url: string
  coverArtUrl?: string
  /** milliseconds, as is `durationMs` */
  progressMs: number
  durationMs?: number
  /** "spotify", "lastfm" or another one */
  service: string
}
