/** What this instance knows about another one. */
export interface FederatedInstance {
  id: string
  host: string
  name: string | null
  description: string | null
  iconUrl: string | null
  faviconUrl: string | null
  themeColor: string | null
  softwareName: string | null
  softwareVersion: string | null
  maintainerName: string | null
  maintainerEmail: string | null
  /** nothing is sent there */
  isSuspended: boolean
  isBlocked: boolean
  isNotResponding: boolean
  /** when we first heard of it */
  caughtAt: string
  infoUpdatedAt: string | null
  lastCommunicatedAt: string
  latestRequestSentAt: string | null
  latestRequestReceivedAt: string | null
  /** of the last answer to us, as HTTP tells it */
  latestStatus: number | null
  usersCount: number
  notesCount: number
  /** people here who are followed from there, and people there who are followed from here */
  followingCount: number
  followersCount: number
}
