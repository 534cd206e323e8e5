import type { InjectionKey } from 'vue'
import type { Router } from './Router'
import { hasInjectionContext, inject } from 'vue'
import { mainRouter } from './mainRouter'

export const routerKey: InjectionKey<Router> = Symbol('router')

/** The router of the page window around the component, else the app's own. */
export function useRouter(): Router {
  return (hasInjectionContext() && inject(routerKey, null)) || mainRouter
}
