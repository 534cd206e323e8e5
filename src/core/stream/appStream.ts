import { markRaw } from 'vue'
import { $i } from '../account/account'
import { instanceUrl } from '../instance/address'
import { Stream } from './Stream'

/** The page's one live connection to the instance. */
export const appStream = markRaw(new Stream(instanceUrl, $i))

/** Keeps the account's own channel open for as long as the page lives; null for visitors. */
export const mainChannelConnection = $i && appStream.useChannel('main')

/** Whether a connection that was just lost stays away for longer than people need to read that: most are back at once. */
export function staysLost(): Promise<boolean> {
  return new Promise((resolve) => {
    appStream.once('_connected_', () => resolve(false))
    setTimeout(() => resolve(true), 5000)
  })
}
