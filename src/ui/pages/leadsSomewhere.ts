import type { ResolvedRoute } from '@/core/router/Router'
import { mainRouter } from '@/core/router/mainRouter'
import { NotFoundPage } from './notFound'

/** Whether a path opens anything but the not-found page. What doesn't isn't offered. */
export function leadsSomewhere(path: string): boolean {
  let level: ResolvedRoute | null | undefined = mainRouter.resolve(path)
  if (!level)
    return false
  for (; level; level = level.child) {
    if (level.route.component === NotFoundPage)
      return false
  }
  return true
}
