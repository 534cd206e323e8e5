import type { InspectedFile } from '@/core/api/endpoints/moderation'

const secretName = /authorization|cookie|token|key|secret|password/i

/** An upload's headers hold the credential of whoever sent it: no other member of the staff needs to read that. */
export function withHiddenCredentials(file: InspectedFile): InspectedFile {
  const { requestHeaders } = file
  return requestHeaders && typeof requestHeaders === 'object'
    ? { ...file, requestHeaders: Object.fromEntries(Object.entries(requestHeaders).map(([name, value]) => [name, secretName.test(name) ? '(hidden)' : value])) }
    : file
}
