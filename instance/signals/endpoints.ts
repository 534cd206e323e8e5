import type { Handlers } from '../handlers'
import type { SignalEndpoints } from '@/core/api/endpoints/signals'
import { fail } from '../errors'

const mostUsageSignals = 10

/** A small instance ranks nothing: it takes what it is told and forgets it. */
export const signals: Handlers<SignalEndpoints> = {
  'algorithm/track-interaction': () => {},
  'algorithm/track-usage': ({ signals }) => {
    if (signals.length > mostUsageSignals)
      fail('INVALID_PARAM', { param: 'signals' })
  },
  'algorithm/collect-signals': () => {},
  'algorithm/feedback': () => ({ success: true }),
  'algorithm/diversity-metrics': () => ({
    currentDiversityScore: 0.62,
    explorationTolerance: 0.5,
    diversityTrend: 0,
    topicCount: 14,
  }),
}
