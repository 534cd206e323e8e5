/*
 * Runs the three pure functions on metrics that lie on or beside their limits.
 */
import { expect, it } from 'vitest'
import { formatDiversityMetrics, getDiversityScoreInterpretation, getDiversitySuggestions } from './diversityMetrics'

// The first row meets all five conditions. In the second, 0.3 is already medium, and 0.2, -0.1 and
// 5 each just miss theirs, since the comparisons are strict.
it.each([
  [{ currentDiversityScore: 0.29, explorationTolerance: 0.1, diversityTrend: -0.2, topicCount: 4 }, 'low', 5, ['29%', '10%', '4 topics', 'Decreasing']],
  [{ currentDiversityScore: 0.3, explorationTolerance: 0.2, diversityTrend: -0.1, topicCount: 5 }, 'medium', 0, ['30%', '20%', '5 topics', 'Stable']],
  [{ currentDiversityScore: 0.7, explorationTolerance: 0.9, diversityTrend: 0.2, topicCount: 9 }, 'high', 0, ['70%', '90%', '9 topics', 'Increasing']],
])('interprets %o', (metrics, level, suggestions, texts) => {
  expect(getDiversityScoreInterpretation(metrics.currentDiversityScore).level).toBe(level)
  expect(getDiversitySuggestions(metrics)).toHaveLength(suggestions)
  // Object.values follows the order of the keys, so that order is tested too.
  expect(Object.values(formatDiversityMetrics(metrics))).toEqual(texts)
})
