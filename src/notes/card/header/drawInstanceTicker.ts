import type { VNode } from 'vue'
import type { UserLite } from '@/core/api/records/user'
import { h } from 'vue'
import { $instance, instanceName } from '@/core/instance/instanceMeta'
import { asText } from '@/core/text/asText'
import { safeWebAddress } from '@/core/text/links'
import './instanceTicker.css'

type Instance = NonNullable<UserLite['instance']>

/** A strip that names the author's instance in its own colour; without one, it's ours. */
export function drawInstanceTicker({ name, faviconUrl, themeColor }: Instance = ownInstance()): VNode {
  const icon = safeWebAddress(faviconUrl)
  const color = fullColor(themeColor)
  return h('div', { class: 'instance-ticker', style: { background: `linear-gradient(90deg, ${color}, ${color}11)` } }, [
    ...icon ? [h('img', { loading: 'lazy', decoding: 'async', src: icon, alt: '' })] : [],
    h('span', asText(name)),
  ])
}

function ownInstance(): Instance {
  return {
    name: instanceName.value,
    faviconUrl: new URL($instance.iconUrl || $instance.faviconUrl || '/favicon.ico', location.href).href,
    themeColor: document.querySelector<HTMLMetaElement>('meta[name="theme-color-orig"]')?.content ?? null,
  }
}

/** Six digits, so that an opacity can be added; anything else that a server sends is no colour. */
function fullColor(text: string | null): string {
  const short = /^#([\da-f])([\da-f])([\da-f])$/i.exec(text ?? '')
  if (short)
    return `#${short.slice(1).map(digit => digit + digit).join('')}`
  return text && /^#[\da-f]{6}$/i.test(text) ? text : '#777777'
}
