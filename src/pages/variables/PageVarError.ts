/** Why a Page's variables have no values. */
export class PageVarError extends Error {
  override name = 'PageVarError'

  constructor(message: string, readonly info?: Record<string, unknown>) {
    super(message)
  }
}
