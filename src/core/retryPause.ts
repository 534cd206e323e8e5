/** How long to leave a server in peace that hasn't answered this many times. */
export const retryPause = (failures: number): number => Math.min(2500 * 2 ** failures, 60_000)
