/** The height of a widget's panel. Its settings form checks nothing: an emptied field leaves no number. */
export function panelHeight(height: number | null): string {
  return `${Number.isFinite(height) && height! > 0 ? height : 300}px`
}
