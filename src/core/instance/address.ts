import { buildSettings } from '../buildSettings'

/** Scheme, host and port of the instance that the client talks to. */
export const instanceUrl = new URL(buildSettings.instanceUrl || location.href).origin
export const apiUrl = `${instanceUrl}/api`
/** With the port, where there is one. */
export const host = new URL(instanceUrl).host
export const hostname = new URL(instanceUrl).hostname
