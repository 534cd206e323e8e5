/*
 * Defines the table of other instances and fills it with samples. Each sample states only what
 * sets it apart, and addSamples supplies the rest.
 */
import type { Samples } from '../sampleWorld'
import type { World } from '../world'
import type { FederatedInstance } from '@/core/api/records/federation'
import { newId } from '../ids'
import { Table } from '../table'

/** What can be counted is counted when somebody asks. */
export type KnownInstance = Omit<FederatedInstance, 'isBlocked' | 'usersCount' | 'notesCount' | 'followingCount' | 'followersCount'>

/**
 * Makes a new table on each call, so worlds that call it separately don't share their instances.
 */
export function tables() {
  return {
    instances: new Table<KnownInstance>(),
  }
}

/**
 * `hoursAgo` tells when the instance was last heard from; 24 * 20 stands for twenty days. Hosts
 * are in lower case because lookups lower the wanted host before comparing.
 */
const samples: (Partial<KnownInstance> & { host: string, hoursAgo: number })[] = [
  { host: 'far.example', hoursAgo: 1, name: 'Far Away', description: 'Letters from the other side of the bay.', iconUrl: '/emoji/foxy.svg', faviconUrl: '/emoji/foxy.svg', themeColor: '#c8643c', softwareName: 'orvane', softwareVersion: '12.4.0', maintainerName: 'Wren', maintainerEmail: 'wren@far.example' },
  { host: 'harbour.example', hoursAgo: 4, name: 'Harbour', description: 'Boats and those who mend them.', iconUrl: '/emoji/ship_it.svg', faviconUrl: '/emoji/ship_it.svg', themeColor: '#3d7ea6', softwareName: 'quayside', softwareVersion: '3.1.2' },
  { host: 'lighthouse.example', hoursAgo: 9, name: 'Lighthouse keepers', iconUrl: '/sample/lighthouse.webp', themeColor: '#b8433a', softwareName: 'orvane', softwareVersion: '12.3.1' },
  { host: 'orchard.example', hoursAgo: 30, name: 'The Orchard', themeColor: '#5a8f3c' },
  { host: 'silent.example', hoursAgo: 24 * 20, isNotResponding: true, latestStatus: 503 },
]

export function addSamples({ db }: World, { ago }: Samples) {
  // `hoursAgo` is taken out here so that the later spread doesn't carry it into the stored record.
  for (const { hoursAgo, ...sample } of samples) {
    const last = ago(hoursAgo).toISOString()
    // The sample is spread last and so overrides the defaults: 'silent.example' ends up with
    // status 503 instead of 200, while its description stays null. Moved to the front, it would
    // lose its values to the defaults.
    db.instances.add({
      id: newId(),
      name: null,
      description: null,
      iconUrl: null,
      faviconUrl: null,
      themeColor: null,
      softwareName: null,
      softwareVersion: null,
      maintainerName: null,
      maintainerEmail: null,
      isSuspended: false,
      isNotResponding: false,
      caughtAt: ago(24 * 200).toISOString(),
      infoUpdatedAt: last,
      lastCommunicatedAt: last,
      latestRequestSentAt: last,
      latestRequestReceivedAt: last,
      latestStatus: 200,
      ...sample,
    })
  }
}
