/*
 * Tells the staff whether something waits for them, from two requests and the settings of the
 * instance. The requests go out once, when the function is called, and fill refs that the returned
 * value reads, so it can turn true later; a failed one leaves its ref false.
 */
import type { ComputedRef } from 'vue'
import { computed, ref } from 'vue'
import { iAmAdmin, iAmModerator } from '@/core/account/account'
import { apiRequest } from '@/core/api/request'
import { clientVersion } from '@/core/client'
import { $instance } from '@/core/instance/instanceMeta'
import { $store } from '@/core/stores/preferences'

/**
 * Leaves the digits alone for the comparison: `v1.2.3` and `1.2.3` both become `123`.
 */
const digits = (text: string) => text.replace(/\D/g, '')

/** Whether something in the control panel asks for the staff's attention. */
export function useAdminNews(): ComputedRef<boolean> {
  const hasReports = ref(false)
  const hasRelease = ref(false)

  if (iAmAdmin) {
    apiRequest('admin/abuse-user-reports', { state: 'unresolved', limit: 1 })
      .then(reports => hasReports.value = reports.length > 0)
      .catch(error => console.warn('The abuse reports could not be asked for:', error))
  }
  if (iAmModerator && $store.state.showAdminUpdates) {
    apiRequest('latest-version', {})
      .then(({ tag_name }) => hasRelease.value = digits(tag_name) !== digits(clientVersion))
      .catch(error => console.warn('The latest version could not be asked for:', error))
  }

  return computed(() => iAmModerator && (
    hasReports.value
    || hasRelease.value
    || !$instance.maintainerName || !$instance.maintainerEmail
    || !($instance.disableRegistration || $instance.enableHcaptcha || $instance.enableRecaptcha)
    || !$instance.enableEmail
  ))
}
