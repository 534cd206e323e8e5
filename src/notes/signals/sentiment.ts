type Sentiment = 'positive' | 'negative' | 'neutral'

const liked = new Set(['\u2764\uFE0F', '👍', '😍', '🔥', '💯', '✨', '🎉', '😊', '🥰', '😘', '🤗', '👏'])
const disliked = new Set(['👎', '😠', '😡', '🤮', '💩', '🙄', '😤', '🤬'])

/** How a reaction is meant, by the emoji alone. */
export function sentimentOf(reaction: string): Sentiment {
  return liked.has(reaction) ? 'positive' : disliked.has(reaction) ? 'negative' : 'neutral'
}

/** How a reaction is meant, with the names of custom emoji taken into account. */
export function namedSentimentOf(reaction: string): Sentiment {
  if (/[👍😍🎉👏🔥]|\u2764\uFE0F|(?<!dis)like|love/u.test(reaction))
    return 'positive'
  return /[👎😢😡💔]|dislike|angry/u.test(reaction) ? 'negative' : 'neutral'
}
