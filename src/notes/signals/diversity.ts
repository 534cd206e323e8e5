/*
 * Recognises notes from outside a reader's interests and reports to the server how they were
 * received. An explicit answer is awaited and yields a boolean, while a view is sent without
 * waiting, so that a failure there reaches only the console.
 */
import type { Note } from '@/core/api/records/note'
import { apiRequest } from '@/core/api/request'

export type DiversityAnswer = 'positive' | 'neutral' | 'negative'

/**
 * The keys must cover DiversityAnswer, since the answer picks the entry that is spread into the
 * request.
 */
const feedback = {
  positive: { feedbackType: 'like', reason: 'Enjoyed diverse content' },
  neutral: { feedbackType: 'hide', reason: 'Neutral about diverse content' },
  negative: { feedbackType: 'dislike', reason: 'Did not enjoy diverse content' },
} as const

/** Whether the server recommends the note from outside the reader's usual interests. */
export function isExplorationContent({ source, rankingFactors, diversityScore = 0 }: Note): boolean {
  // One of the three is enough. A missing score counts as 0, and exactly 0.7 doesn't pass.
  return source === 'exploration' || rankingFactors?.exploration === 1 || diversityScore > 0.7
}

/** Tells whether such content is welcome, and returns whether the server took the answer. */
export async function provideDiversityFeedback(contentId: string, answer: DiversityAnswer): Promise<boolean> {
  try {
    const { success } = await apiRequest('algorithm/feedback', { contentId, ...feedback[answer], severity: 'low' })
    return success
  }
  catch (error) {
    console.error('Error providing diversity feedback:', error)
    // A failed request looks to the caller like a refusal.
    return false
  }
}

export function trackExplorationView(contentId: string): void {
  apiRequest('algorithm/track-interaction', {
    contentId,
    interactionType: 'view',
    context: { isExploration: true, timestamp: new Date().toISOString() },
  }).catch(error => console.error('Error tracking exploration interaction:', error))
}
