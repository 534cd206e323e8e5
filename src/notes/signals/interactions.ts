import type { InteractionContext, InteractionType } from '@/core/api/endpoints/signals'
import { $i } from '@/core/account/account'
import { apiRequest } from '@/core/api/request'

const sessionId = Math.random().toString(36).slice(2) + Date.now().toString(36)

/** Tells the server what somebody did with a note. Visitors tell nothing here. */
export function trackInteraction(contentId: string, interactionType: InteractionType, details: { reactionType?: string, duration?: number } = {}): void {
  if (!$i)
    return
  whenIdle(() => {
    apiRequest('algorithm/track-interaction', { contentId, interactionType, ...details, context: currentContext() })
      .catch(error => console.warn('Failed to track algorithm interaction:', error))
  })
}

// Notes come into view while somebody scrolls: each request, and each look at the window's size, would cost frames.
function whenIdle(run: () => void): void {
  if ('requestIdleCallback' in window)
    requestIdleCallback(run)
  else
    setTimeout(run)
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
