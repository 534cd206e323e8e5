import { lazyPage } from './lazyPage'

/** The page of every address that opens nothing. */
export const NotFoundPage = lazyPage(() => import('./NotFoundPage.vue'))
