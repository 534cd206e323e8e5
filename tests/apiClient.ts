import type { Instance } from '../instance'
import { WebSocket } from 'ws'

/** Talks to an instance like a client would, without a browser. */
export function apiClient({ url }: Pick<Instance, 'url'>, credential?: string) {
  return {
    /** The answer's body; a refusal is thrown as its error record. */
    async ask(endpoint: string, params: object = {}): Promise<any> {
      const response = await fetch(`${url}/api/${endpoint}`, { method: 'POST', body: JSON.stringify({ ...params, i: credential }) })
      const body = response.status === 204 ? null : await response.json()
      if (!response.ok)
        throw body.error
      return body
    },

    /** Opens a channel and collects what comes on it, as [type, body]. */
    async listen(channel: string, params?: object) {
      const socket = new WebSocket(`${url.replace('http', 'ws')}/streaming?_t=0${credential ? `&i=${credential}` : ''}`)
      const events: [type: string, body: any][] = []
      socket.on('message', (data) => {
        const { type, body } = JSON.parse(String(data))
        events.push(type === 'channel' ? [body.type, body.body] : [type, body])
      })
      await new Promise((resolve, reject) => socket.on('open', resolve).on('error', reject))
      const send = (type: string, body: object) => socket.send(JSON.stringify({ type, body }))
      send('connect', { channel, id: '1', params })
      // An answered ping says that the channel is open.
      socket.ping()
      await new Promise(resolve => socket.once('pong', resolve))
      return { events, send }
    },
  }
}
