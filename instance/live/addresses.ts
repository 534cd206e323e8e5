/** Where the client sends live pictures and takes them from, as the host page tells it. */
export function liveAddresses(origin: string) {
  return { liveRelayUrl: `${origin.replace(/^http/, 'ws')}/rtmp`, liveIngestUrl: 'rtmps://localhost/app', livePlaybackUrl: `${origin}/playback` }
}
