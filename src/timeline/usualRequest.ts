/** What the start page asks for first, unless somebody has chosen another timeline. */
export const usualRequest = ['pruffs/recommended-timeline', { limit: 11 }] as const
