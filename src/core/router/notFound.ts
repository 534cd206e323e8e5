import { lazyPage } from './lazyPage'

/** The page of every address that opens nothing, or nothing yet. */
export const NotFoundPage = lazyPage(() => import('./NotFoundPage.vue'))
