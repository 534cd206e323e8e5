import { expect, it } from 'vitest'
import { relayAddress } from './RelayStreamingService'

it('brings the key of a stream to the relay intact, and nothing that is not set', () => {
  const key = 'a+b/c=&d'
  const address = new URL(relayAddress('wss://relay.example/rtmp', { streamKey: key, videoCodec: 'h264', rtmpUrl: '' }))
  expect([...address.searchParams]).toEqual([['key', key], ['video', 'h264']])
})
