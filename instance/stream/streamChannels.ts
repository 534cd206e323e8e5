/*
 * Maps the name of every channel to how it is served and whether visitors may open it. Channels
 * with work of their own bring a service from another module; the others share carryEvents, which
 * returns nothing and so adds neither messages nor a leave.
 */
import type { StreamChannel } from './stream'
import type { ChannelName } from '@/core/api/streamChannels'
import { streamViewers } from '../live/liveChannels'
import { messaging } from '../messaging/messagingChannel'
import { queueStats, serverStats } from '../monitoring/statsChannels'
import { nowPlayingStream } from '../users/nowPlayingStream'
import { forEverybody, forMembers } from './stream'

/** Events come from where the thing happens (`stream.tell`), so there's nothing else to do. */
function carryEvents() {}

/**
 * The mapped type asks for an entry for each name in the contract, so a new channel name doesn't
 * compile until it's listed here.
 */
export const streamChannels: { [C in ChannelName]: StreamChannel<C> } = {
  main: forMembers(carryEvents),
  drive: forMembers(carryEvents),
  homeTimeline: forMembers(carryEvents),
  localTimeline: forEverybody(carryEvents),
  recommendedTimeline: forEverybody(carryEvents),
  hybridTimeline: forMembers(carryEvents),
  globalTimeline: forEverybody(carryEvents),
  antenna: forMembers(carryEvents),
  channel: forEverybody(carryEvents),
  userList: forMembers(carryEvents),
  messaging,
  queueStats,
  streamChat: forEverybody(carryEvents),
  streamViewers,
  serverStats,
  nowPlayingStream,
}
