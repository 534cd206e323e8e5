import { buildSettings } from '../buildSettings'
import { isNativePlatform } from '../platform/platform'

/** Scheme, host and port of the instance that the client talks to. */
export const instanceUrl = new URL(buildSettings.instanceUrl || location.href).origin
/** Where this client itself is to be found. In a phone's web view it has no address of its own that would lead anybody there. */
export const clientUrl = isNativePlatform ? instanceUrl : location.origin
export const apiUrl = `${instanceUrl}/api`
/** With the port, where there is one. */
export const host = new URL(instanceUrl).host
export const hostname = new URL(instanceUrl).hostname
