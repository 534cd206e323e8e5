import { readStored } from '@/core/storage'

type Fields = Record<string, string | number | boolean>

declare global {
  interface Window {
    /** the analytics tag, where the host page carries one */
    gtag?: (command: 'event', name: string, fields: Fields) => void
    GrowthAnalytics?: typeof GrowthAnalytics
  }
}

/** Tells the analytics tag how newcomers find people, if there is a tag and the person agreed. Other scripts of the page use it too. */
export const GrowthAnalytics = {
  isEnabled: () => typeof window.gtag === 'function' && readStored('analytics-consent') === 'true',

  trackOnboardingStart: () => send('onboarding_start', { event_label: 'user_onboarding' }),
  trackOnboardingStep: (step: string, extra: Fields = {}) => send('onboarding_step', { event_label: step, ...extra }),
  trackOnboardingComplete: ({ followedCount, timeSpent, completionRate }: { followedCount: number, timeSpent: number, completionRate: number }) =>
    send('onboarding_complete', { event_label: 'completion', followed_count: followedCount, time_spent: timeSpent, completion_rate: completionRate }),
  trackFollowSuggestionInteraction: (action: string, userId: string) =>
    send('follow_suggestion_interaction', { event_label: action, user_id: userId }),
  trackSocialProofView: (kind: string, count: number) => send('social_proof_view', { event_label: kind, count }),
  trackRecommendationEngagement: (source: string, action: string) =>
    send('recommendation_engagement', { event_label: `${source}_${action}`, source, action }),
}

function send(name: string, fields: Fields) {
  if (GrowthAnalytics.isEnabled())
    window.gtag!('event', name, { event_category: 'growth', ...fields })
}

window.GrowthAnalytics = GrowthAnalytics
