/*
 * Loads the user named by a page's address and keeps that record fresh while the calling scope
 * lives. Refreshes come from two sides: changes announced within the client under 'people', and
 * events on the account's main channel when somebody is signed in. The page gets the record, the
 * state of failure and a way to load again, and builds its title from the loaded user with the
 * second function.
 */
import type { Ref, ShallowRef } from 'vue'
import type { UserDetailed } from '@/core/api/records/user'
import type { PageMetadata } from '@/core/router/pageMetadata'
import { computed, onScopeDispose } from 'vue'
import { $i } from '@/core/account/account'
import { apiRequest, isAPIError } from '@/core/api/request'
import { appStream } from '@/core/stream/appStream'
import { formatAcct, parseAcct } from '@/core/text/acct'
import { usePageRecord } from '@/core/usePageRecord'
import { i18n } from '@/locales/i18n'
import { userDisplayName } from '@/ui/display/userPaths'
import { onChange } from '@/ui/lists/changes'

interface ShownUser {
  /** undefined while loading */
  user: Readonly<ShallowRef<UserDetailed | undefined>>
  hasFailed: Readonly<ShallowRef<boolean>>
  /** what to say about that, if it isn't just any failure */
  failureText: Readonly<Ref<string | undefined>>
  load: () => Promise<void>
}

/** Loads the person whose handle stands in a page's address, again whenever it changes. */
export function useShownUser(acct: () => string | undefined): ShownUser {
  const { record: user, hasFailed, failure, load, refresh } = usePageRecord(acct, handle => apiRequest('users/show', parseAcct(handle)))
  onChange('people', refresh)

  // With nobody signed in and nothing loaded both sides are undefined and this is true, but the
  // handlers that ask exist only when `$i` does.
  const isMe = () => user.value?.id === $i?.id
  // On one's own page a follow or unfollow of anybody counts; on another's page only one that
  // concerns the person shown.
  const followed = ({ id }: UserDetailed) => void ((isMe() || id === user.value?.id) && refresh())
  const main = $i && appStream.useChannel('main')
    .on('meUpdated', () => void (isMe() && refresh()))
    .on('follow', followed)
    .on('unfollow', followed)
    .on('notification', ({ type }) => void (type === 'follow' && isMe() && refresh()))
  // The channel is opened by hand here, so it has to be closed along with the scope; signed out
  // there is none.
  onScopeDispose(() => main?.dispose())

  // Stays undefined for other failures, so the page can fall back on its general message.
  const failureText = computed(() => isAPIError(failure.value) && failure.value.code === 'NO_SUCH_USER' ? i18n.ts.noSuchUser : undefined)

  return { user, hasFailed, failureText, load }
}

/** What every page about a person says of itself. */
export function userPageMetadata(user: UserDetailed): PageMetadata {
  return {
    icon: 'ph-user-bold',
    title: user.name ? `${userDisplayName(user)} (@${user.username})` : `@${user.username}`,
    subtitle: `@${formatAcct(user)}`,
    userName: user,
    avatar: user,
  }
}
