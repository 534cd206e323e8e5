/** A count in a few characters: 1234 is "1.2K". */
export function shortCount(count: number): string {
  if (count >= 1_000_000)
    return `${(count / 1_000_000).toFixed(1)}M`
  return count >= 1000 ? `${(count / 1000).toFixed(1)}K` : String(count)
}
