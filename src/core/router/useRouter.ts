import type { Router } from './Router'
import { hasInjectionContext, inject } from 'vue'
import { mainRouter } from './mainRouter'

/** The router of the page window around the component, else the app's own. */
export function useRouter(): Router {
  return (hasInjectionContext() && inject<Router | null>('router', null)) || mainRouter
}
