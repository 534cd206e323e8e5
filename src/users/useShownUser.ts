import type { ShallowRef } from 'vue'
import type { UserDetailed } from '@/core/api/records/user'
import type { PageMetadata } from '@/core/router/pageMetadata'
import { onScopeDispose, shallowReactive, shallowRef, watch } from 'vue'
import { $i } from '@/core/account/account'
import { apiRequest } from '@/core/api/request'
import { appStream } from '@/core/stream/appStream'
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

  /** Brings the person up to date without taking them off the screen. */
  async function refresh() {
    const shown = user.value
    const request = latest
    if (!shown)
      return
    try {
      const found = await apiRequest('users/show', { userId: shown.id })
      if (request === latest)
        Object.assign(shown, found)
    }
    catch (error) {
      console.warn('What has changed about the user is unknown:', error)
    }
  }

  const isMe = () => user.value?.id === $i?.id
  const followed = ({ id }: UserDetailed) => void ((isMe() || id === user.value?.id) && refresh())
  const main = $i && appStream.useChannel('main')
    .on('meUpdated', () => void (isMe() && refresh()))
    .on('follow', followed)
    .on('unfollow', followed)
    .on('notification', ({ type }) => void (type === 'follow' && isMe() && refresh()))
  appStream.on('_reconnected_', refresh)
  onScopeDispose(() => {
    main?.dispose()
    appStream.off('_reconnected_', refresh)
  })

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
