/** How lists are paged: newest first; oldest first where only `sinceId` is given. */
export interface Paging {
  limit?: number
  untilId?: string
  sinceId?: string
  offset?: number
}

/** An endpoint that takes no parameters. */
export type None = Record<string, never>
