import type { ShallowRef } from 'vue'
import type { UserDetailed } from '@/core/api/records/user'
import type { PageMetadata } from '@/core/router/pageMetadata'
import { shallowReactive, shallowRef, watch } from 'vue'
import { apiRequest } from '@/core/api/request'
import { formatAcct, parseAcct } from '@/core/text/acct'

interface ShownUser {
  /** undefined while loading. Its flags change in place, as the user menu changes them. */
  user: Readonly<ShallowRef<UserDetailed | undefined>>
  hasFailed: Readonly<ShallowRef<boolean>>
  load: () => Promise<void>
}

/** Loads the person whose handle stands in a page's address, again whenever it changes. */
export function useShownUser(acct: () => string | undefined): ShownUser {
  const user = shallowRef<UserDetailed>()
  const hasFailed = shallowRef(false)
  let latest = 0

  async function load() {
    const handle = acct()
    if (!handle)
      return
    // A slow answer for the person before must not appear under the new name.
    const request = ++latest
    user.value = undefined
    try {
      const found = await apiRequest('users/show', parseAcct(handle))
      if (request !== latest)
        return
      user.value = shallowReactive(found)
      hasFailed.value = false
    }
    catch (error) {
      console.error('The user could not be loaded:', error)
      if (request === latest)
        hasFailed.value = true
    }
  }

  watch(acct, load, { immediate: true })
  return { user, hasFailed, load }
}

/** What every page about a person says of itself. */
export function userPageMetadata(user: UserDetailed): PageMetadata {
  return {
    icon: 'ph-user-bold',
    title: user.name ? `${user.name} (@${user.username})` : `@${user.username}`,
    subtitle: `@${formatAcct(user)}`,
    userName: user,
    avatar: user,
  }
}
