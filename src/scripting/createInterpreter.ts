import type { ScriptEnvOptions } from './createScriptEnv'
import type { LumiScriptOptions } from './language/LumiScript'
import type { ScriptValue } from './language/values'
import type { DialogHost } from './scriptDialogs'
import { markRaw, onBeforeUnmount, onDeactivated } from 'vue'
import { globalEvents } from '@/core/events'
import { askForScript, createScriptEnv } from './createScriptEnv'
import { LumiScript } from './language/LumiScript'
import { introduce } from './scriptDialogs'

interface InterpreterOptions extends ScriptEnvOptions, DialogHost, Pick<LumiScriptOptions, 'out' | 'log'> {
  /** what the host adds to the app's own functions */
  globals?: Record<string, ScriptValue>
}

/** An interpreter with all that scripts of the app can use. It ends when the account does, or whoever made it aborts it. */
export function createInterpreter({ globals, out, log, asker, isOfPage, ...env }: InterpreterOptions): LumiScript {
  const script = markRaw(new LumiScript({ ...createScriptEnv(env), ...globals }, { in: askForScript, out, log }))
  introduce(script.context, { asker, isOfPage })
  globalEvents.once('accountLeft', script.abort)
  script.signal.addEventListener('abort', () => globalEvents.off('accountLeft', script.abort))
  return script
}

/** For a component: like `createInterpreter`, and whatever runs ends when the component is left, be it only for a while. */
export function useInterpreters(): (options: InterpreterOptions) => LumiScript {
  const running = new Set<LumiScript>()

  const abortAll = () => running.forEach(script => script.abort())
  onDeactivated(abortAll)
  onBeforeUnmount(abortAll)

  return (options) => {
    const script = createInterpreter(options)
    running.add(script)
    script.signal.addEventListener('abort', () => running.delete(script))
    return script
  }
}
