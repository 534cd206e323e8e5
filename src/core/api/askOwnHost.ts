import { instanceUrl } from '../instance/address'
import { parseAnswer } from './parseAnswer'

const longestWait = 20_000

let answeringHost = location.origin

/** Asks a service that stands beside the client, without a credential: for what other sites say, which a page can't read itself. */
export async function askOwnHost(path: string): Promise<any> {
  const response = await fetch(answeringHost + path, { credentials: 'omit', signal: AbortSignal.timeout(longestWait) })
  // A host that only serves the client's files sends the client itself. Then the instance may know more.
  if (answeringHost !== instanceUrl && response.headers.get('Content-Type')?.startsWith('text/html')) {
    answeringHost = instanceUrl
    return askOwnHost(path)
  }
  if (!response.ok)
    throw new Error(`No answer from ${path.split('?')[0]}: ${response.status}`)
  return parseAnswer(await response.text())
}
