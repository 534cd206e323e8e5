import type { Native, NativeContext, ScriptValue } from './language/values'
import type { Endpoint } from '@/core/api/endpoints'
import type { DialogOptions } from '@/core/popups/dialogs'
import { $i } from '@/core/account/account'
import { apiRequest } from '@/core/api/request'
import { jsToVal, valToJs } from './language/plainData'
import { valToString } from './language/textForms'
import { assertString, BOOL, FN_NATIVE, LumiScriptError, NULL, STR } from './language/values'
import { openForScript } from './scriptDialogs'
import { ScriptStorage } from './scriptStorage'

export interface ScriptEnvOptions {
  /** whose things `Ov:save` and `Ov:load` keep apart */
  storageKey: string
  /** the credential of requests that name none; without it they go out without any */
  token?: string | null
}

const mostRequests = 16
const endpointName = /^[\w-]+(?:\/[\w-]+)*$/
/** What gives, takes or resets a credential, with all that lies below these names: a script would try out passwords from its reader's own address. */
const closedToScripts = [
  'signin',
  'signup',
  'signup-pending',
  'request-reset-password',
  'reset-password',
  'auth',
  'oauth',
  'orauth',
  'i/2fa',
  'i/change-password',
  'i/delete-account',
  'i/gen-alt',
  'i/regenerate_token',
  'i/revoke-token',
  'i/update-email',
  'admin/accounts',
  'admin/reset-password',
]
const dialogTypes = ['info', 'success', 'error', 'warning', 'question', 'waiting'] as const

/** What every script of the app can use besides the language's own functions. */
export function createScriptEnv({ storageKey, token = null }: ScriptEnvOptions): Record<string, ScriptValue> {
  const storage = new ScriptStorage(storageKey)
  let requests = 0

  return {
    'USER_ID': textOrNull($i?.id),
    'USER_NAME': textOrNull($i?.name),
    'USER_USERNAME': textOrNull($i?.username),

    'Ov:dialog': FN_NATIVE(async (args, context) => {
      await openForScript(context, dialogOptions(args, 'info'))
    }),
    'Ov:confirm': FN_NATIVE(async (args, context) => {
      const { canceled } = await openForScript(context, { ...dialogOptions(args, 'question'), showCancelButton: true })
      return BOOL(!canceled)
    }),

    'Ov:api': FN_NATIVE(async ([endpoint, params = NULL, credential]) => {
      if (credential)
        assertString(credential)
      requests++
      if (requests > mostRequests)
        return NULL
      const name = textOf(endpoint) ?? ''
      if (!endpointName.test(name))
        throw new LumiScriptError(`There is no endpoint "${name}".`)
      if (isClosed(name))
        throw new LumiScriptError(`Scripts can't use "${name}".`)
      // Without a credential in this place, the person's own would go along.
      return jsToVal(await apiRequest(name as Endpoint, valToJs(params), credential?.value ?? token))
    }),

    'Ov:save': FN_NATIVE(([key, value = NULL]) => {
      assertString(key)
      storage.save(key.value, value)
    }),
    'Ov:load': FN_NATIVE(([key]) => {
      assertString(key)
      return storage.load(key.value)
    }),
  }
}

/** Servers may take small and capital letters for the same. */
function isClosed(endpoint: string): boolean {
  return closedToScripts.some(name => `${endpoint.toLowerCase()}/`.startsWith(`${name}/`))
}

/** For the interpreter's `readline`: a cancelled question gives null. */
export async function askForScript(prompt: string, context: NativeContext): Promise<string | null> {
  const { canceled, result } = await openForScript<string | null>(context, { title: prompt, input: {} })
  return canceled ? null : result ?? ''
}

function dialogOptions([title, text, type]: Parameters<Native>[0], usual: typeof dialogTypes[number]): DialogOptions {
  return { title: textOf(title), text: textOf(text), type: dialogTypes.find(known => known === textOf(type)) ?? usual }
}

/** What people read of a value; nothing where there is none. */
export function textOf(value: ScriptValue | undefined): string | undefined {
  if (!value || value.type === 'null')
    return undefined
  return value.type === 'str' ? value.value : valToString(value, true)
}

function textOrNull(text: string | null | undefined): ScriptValue {
  return typeof text === 'string' ? STR(text) : NULL
}
