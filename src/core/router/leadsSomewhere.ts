import { mainRouter } from './mainRouter'

const catchAll = mainRouter.routes.at(-1)

/** Whether a path opens anything but the not-found page. */
export function leadsSomewhere(path: string): boolean {
  const route = mainRouter.resolve(path)?.route
  return route !== undefined && route !== catchAll
}
