import type { InteractionContext, InteractionType } from '@/core/api/endpoints/signals'
import { $i } from '@/core/account/account'
import { apiRequest } from '@/core/api/request'
import { whenIdle } from '@/core/whenIdle'

const sessionId = Math.random().toString(36).slice(2) + Date.now().toString(36)

/** Tells the server what somebody did with a note. Visitors tell nothing here. */
export async function trackInteraction(contentId: string, interactionType: InteractionType, details: { reactionType?: string, duration?: number } = {}): Promise<void> {
  if (!$i)
    return
  // Notes come into view while somebody scrolls: each request, and each look at the window's size, would cost frames.
  await whenIdle()
  await apiRequest('algorithm/track-interaction', { contentId, interactionType, ...details, context: currentContext() })
    .catch(error => console.warn('Failed to track algorithm interaction:', error))
}

function currentContext(): InteractionContext {
  const { innerWidth: width, innerHeight: height, scrollY } = window
  return {
    deviceType: width < 768 ? 'mobile' : width < 1024 ? 'tablet' : 'desktop',
    timeOfDay: new Date().getHours(),
    sessionId,
    scrollPosition: scrollY,
    viewportSize: { width, height },
  }
}
