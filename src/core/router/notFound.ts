import { lazyPage } from './lazyPage'

/** The page of every address that opens nothing. */
export const NotFoundPage = lazyPage(() => import('./NotFoundPage.vue'))

/** Keeps the address of a page that isn't written yet. */
export const unwritten = NotFoundPage
