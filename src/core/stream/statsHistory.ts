// What the server has told of itself lately: oldest first, and so many samples at the most.

export function addSample<Sample>(history: readonly Sample[], sample: Sample, most: number): readonly Sample[] {
  return [...history, sample].slice(-most)
}

/**
 * The history after a log, which comes newest first. Everybody who shares the channel hears it:
 * one that is shorter than what stands here was asked for by somebody else.
 */
export function takeLog<Sample>(history: readonly Sample[], log: readonly Sample[], most: number): readonly Sample[] {
  return log.length < history.length ? history : log.slice(0, most).reverse()
}
