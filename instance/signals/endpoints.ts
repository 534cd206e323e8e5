/*
 * Answers four signal endpoints and stores nothing: visitor gets the shape of the parameters, and
 * the handlers return either nothing or a bare success.
 */
import type { Answers } from '../endpoint'
import type { SignalEndpoints } from '@/core/api/endpoints/signals'
import { visitor } from '../endpoint'
import { fail } from '../errors'
import { anything, listOf, number, oneOf, optional, text } from '../parameters'

const mostUsageSignals = 10

/** A small instance ranks nothing: it takes what it is told and forgets it. */
export const endpoints: Answers<SignalEndpoints> = {
  'algorithm/track-interaction': visitor({ contentId: text, interactionType: oneOf(['view', 'dwell', 'skip', 'reaction', 'renote', 'comment', 'block']), reactionType: optional(text), duration: optional(number), context: anything }, () => {}),
  'algorithm/track-usage': visitor({ signals: listOf(anything) }, ({ signals }) => {
    // Ten signals pass and eleven are refused, because the bound itself is allowed. The check
    // stands only here; 'algorithm/collect-signals' sets no bound of its own.
    if (signals.length > mostUsageSignals)
      fail('INVALID_PARAM', { param: 'signals' })
  }),
  'algorithm/collect-signals': visitor({ signals: listOf(anything) }, () => {}),
  'algorithm/feedback': visitor({ contentId: text, feedbackType: oneOf(['like', 'dislike', 'hide']), reason: text, severity: text }, () => ({ success: true })),
}
