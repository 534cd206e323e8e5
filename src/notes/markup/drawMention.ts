/*
 * Draws a mention as a link to a profile, with an avatar, the name and, for people of other
 * servers or on the reader's wish, the server.
 */
import type { VNode } from 'vue'
import { h } from 'vue'
import { $i } from '@/core/account/account'
import { instanceUrl, host as ownHost } from '@/core/instance/address'
import { appLink } from '@/core/router/appLink'
import { $store } from '@/core/stores/preferences'
import { shownHost } from '@/core/text/shownHost'
import '@/core/input/directives/userPreview'

const { showFullAcct } = $store.reactiveState

/** The host is always given, also for people of this instance. */
export function drawMention({ username, host }: { username: string, host: string }): VNode {
  // Only the given host is lowered here, so the comparison relies on `ownHost` being in lower
  // case.
  const isLocal = host.toLowerCase() === ownHost
  // Signed out, the right side is undefined and no mention is one's own.
  const isMe = isLocal && username.toLowerCase() === $i?.username.toLowerCase()
  const name = `@${username}`
  const server = `@${shownHost(host)}`
  const acct = isLocal ? name : name + server
  return h('a', { 'class': isMe ? 'mention isMe' : 'mention', 'data-user-preview': acct, ...appLink(`/${acct}`) }, [
    h('img', { loading: 'lazy', decoding: 'async', src: `${instanceUrl}/avatar/@${username}@${host}`, alt: '' }),
    name,
    ...isLocal && !showFullAcct.value ? [] : [h('span', server)],
  ])
}
