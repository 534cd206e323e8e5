import type { DiversityMetrics } from '@/core/api/endpoints/signals'
import { apiRequest } from '@/core/api/request'

interface Interpretation { level: string, description: string, recommendation?: string }
interface Suggestion { action: string, description: string, priority: 'high' | 'medium' | 'low' }

/** What somebody's timeline is made of, or null when the server doesn't tell. @public */
export async function getDiversityMetrics(): Promise<DiversityMetrics | null> {
  return apiRequest('algorithm/diversity-metrics').catch((error) => {
    console.error('Error getting diversity metrics:', error)
    return null
  })
}

const byBand = <T>(value: number, [low, medium, high]: [T, T, T]): T => value < 0.3 ? low : value < 0.7 ? medium : high

export function getDiversityScoreInterpretation(score: number): Interpretation {
  return byBand(score, [
    {
      level: 'low',
      description: 'Your timeline focuses on familiar topics',
      recommendation: 'Consider exploring new content to discover fresh perspectives',
    },
    {
      level: 'medium',
      description: 'Your timeline has a good balance of familiar and diverse content',
      recommendation: 'Great balance! You\'re discovering new content while staying engaged',
    },
    {
      level: 'high',
      description: 'Your timeline shows a wide variety of topics and perspectives',
      recommendation: 'You\'re exploring lots of diverse content! Let us know what you like',
    },
  ])
}

/** @public */
export function getExplorationToleranceInterpretation(tolerance: number): Interpretation {
  return byBand(tolerance, [
    { level: 'conservative', description: 'You prefer content similar to your interests' },
    { level: 'balanced', description: 'You enjoy a mix of familiar and new content' },
    { level: 'adventurous', description: 'You love discovering new topics and perspectives' },
  ])
}

export function getDiversitySuggestions({ currentDiversityScore, explorationTolerance, diversityTrend, topicCount }: DiversityMetrics): Suggestion[] {
  const suggestions: [isApt: boolean, Suggestion][] = [
    [currentDiversityScore < 0.3, { action: 'Explore trending topics', description: 'Check out what\'s trending to discover new interests', priority: 'high' }],
    [currentDiversityScore < 0.3, { action: 'Follow diverse creators', description: 'Follow users who post about different topics', priority: 'medium' }],
    [explorationTolerance < 0.2, { action: 'Try new content gradually', description: 'We\'ll slowly introduce more diverse content to your timeline', priority: 'low' }],
    [diversityTrend < -0.1, { action: 'Engage with diverse content', description: 'Like or share content outside your usual interests', priority: 'medium' }],
    [topicCount < 5, { action: 'Explore new hashtags', description: 'Search for and engage with new hashtags and topics', priority: 'medium' }],
  ]
  return suggestions.filter(([isApt]) => isApt).map(([, suggestion]) => suggestion)
}

export function formatDiversityMetrics({ currentDiversityScore, explorationTolerance, diversityTrend, topicCount }: DiversityMetrics) {
  const percent = (share: number) => `${Math.round(share * 100)}%`
  return {
    diversityScore: percent(currentDiversityScore),
    explorationLevel: percent(explorationTolerance),
    topicBreadth: `${topicCount} topics`,
    trend: diversityTrend > 0.1 ? 'Increasing' : diversityTrend < -0.1 ? 'Decreasing' : 'Stable',
  }
}
