import type { SignedInAccount } from '@/core/account/account'
import type { UserLite } from '@/core/api/records/user'
import type { InstalledPlugin } from '@/core/stores/ColdStore'
import type { FnValue, Native, ScriptValue } from '@/scripting/language/values'
import { safeWebAddress } from '@/core/text/links'
import { textOf } from '@/scripting/createScriptEnv'
import { jsToVal, valToJs } from '@/scripting/language/plainData'
import { assertFunction, assertString, FN_NATIVE, LumiScriptError, OBJ } from '@/scripting/language/values'
import { fitted } from './fitted'
import { noteActions, notePostInterruptors, noteViewInterruptors, postFormActions, userActions } from './pluginHooks'
import { pluginInterpreters } from './pluginInterpreters'
import { rewriteBy } from './rewriteBy'

/** Menus are read by people. */
const mostHooks = 100

/** Some screens show the signed-in account itself, whose record holds its credential. */
const withoutCredential = ({ token: _, ...user }: UserLite & Partial<Pick<SignedInAccount, 'token'>>) => user

/** What a plugin can use besides what every script of the app can. */
export function createPluginEnv(plugin: InstalledPlugin): Record<string, ScriptValue> {
  let hooks = 0

  /** Adds to one of the lists in which plugins extend the client. */
  function register(add: (fn: FnValue, title: string) => void, hasTitle = true): ScriptValue {
    return FN_NATIVE((args, { registerAbortHandler }) => {
      const [title, fn] = hasTitle ? args : [undefined, args[0]]
      assertFunction(fn)
      if (++hooks > mostHooks)
        throw new LumiScriptError('The plugin adds too much to the client.')
      // The client can call it as long as the script lives, so what it remembers is still the script's.
      registerAbortHandler(() => {}, fn)
      add(fn, textOf(title) ?? '')
    })
  }

  /** Nobody waits for an action, so nobody else hears of its failure. */
  function act(fn: FnValue, ...args: ScriptValue[]): void {
    pluginInterpreters.get(plugin.id)!.execFn(fn, args, false).catch(error => console.warn(`An action of the plugin "${plugin.name}" has failed:`, error))
  }

  const registerPostFormAction = register((fn, title) => postFormActions.push({
    title,
    handler: (form, update) => act(fn, jsToVal(form), FN_NATIVE(([key, value]) => {
      assertString(key)
      update(key.value, value && (valToJs(value) ?? ''))
    })),
  }))
  const registerUserAction = register((fn, title) => userActions.push({ title, handler: user => act(fn, jsToVal(withoutCredential(user))) }))
  const registerNoteAction = register((fn, title) => noteActions.push({ title, handler: note => act(fn, jsToVal(note)) }))

  const openUrl: Native = ([url]) => {
    assertString(url)
    const address = safeWebAddress(url.value)
    if (address)
      window.open(address, '_blank', 'noopener')
  }

  return {
    'Plugin:register_post_form_action': registerPostFormAction,
    'Plugin:register_user_action': registerUserAction,
    'Plugin:register_note_action': registerNoteAction,
    'Ov:register_post_form_action': registerPostFormAction,
    'Ov:register_user_action': registerUserAction,
    'Ov:register_note_action': registerNoteAction,
    'Plugin:register_note_view_interruptor': register(fn => noteViewInterruptors.push({
      handler: async note => fitted(note, await rewriteBy(plugin, fn, note)),
    }), false),
    'Plugin:register_note_post_interruptor': register(fn => notePostInterruptors.push({
      handler: body => rewriteBy(plugin, fn, body),
    }), false),
    'Plugin:open_url': FN_NATIVE(openUrl),
    'Plugin:config': OBJ(new Map(Object.entries(plugin.config ?? {}).map(([name, field]) => {
      const isSet = Object.hasOwn(plugin.configData, name)
      return [name, jsToVal(isSet ? plugin.configData[name] : field?.default)]
    }))),
  }
}
