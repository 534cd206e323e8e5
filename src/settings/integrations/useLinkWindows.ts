import type { Integrations } from '@/core/api/records/account'
import { watch } from 'vue'
import { $i } from '@/core/account/account'
import { apiUrl } from '@/core/instance/address'

/** The instance links accounts in windows of its own, which know people by a cookie. One that has done its work is closed. */
export function useLinkWindows() {
  const open = new Map<keyof Integrations, Window>()

  watch(() => $i!.integrations, (linked) => {
    for (const [service, linkWindow] of open) {
      if (!linked?.[service])
        continue
      linkWindow.close()
      open.delete(service)
    }
  })

  return (action: 'connect' | 'disconnect', service: keyof Integrations) => {
    const linkWindow = window.open(`${apiUrl}/${action}/${service}`, `${service}_${action}_window`, 'height=570, width=520')
    if (action === 'connect' && linkWindow)
      open.set(service, linkWindow)
  }
}
