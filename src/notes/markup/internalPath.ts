import { instanceUrl } from '@/core/instance/address'
import { leadsSomewhere } from '@/ui/pages/leadsSomewhere'

/**
 * The path within the app that an address of the own instance leads to. The instance also serves what is no page of
 * the app, such as files and its API's description: these are opened like addresses from outside.
 */
export function internalPath(url: URL): string | undefined {
  const path = url.pathname + url.search + url.hash
  return url.origin === instanceUrl && leadsSomewhere(path) ? path : undefined
}
