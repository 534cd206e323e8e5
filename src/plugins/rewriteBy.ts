import type { InstalledPlugin } from '@/core/stores/ColdStore'
import type { LumiScript } from '@/scripting/language/LumiScript'
import type { FnValue } from '@/scripting/language/values'
import { parseAnswer } from '@/core/api/parseAnswer'
import { jsToVal, valToJs } from '@/scripting/language/plainData'
import { hasOpenDialog } from '@/scripting/scriptDialogs'
import { pluginInterpreters } from './pluginInterpreters'

/** seconds, without those in which the script waits for an answer of the person */
const patience = 10

/** Lets a plugin's function rewrite a record. When it fails, takes too long or gives none, the record stays as it was. */
export async function rewriteBy<T extends object>(plugin: InstalledPlugin, fn: FnValue, record: T): Promise<T> {
  const script = pluginInterpreters.get(plugin.id)!
  if (script.stop)
    return record
  try {
    // Through JSON, as absent fields would come back as null.
    const given = jsToVal(JSON.parse(JSON.stringify(record)))
    const result = valToJs(await inTime(script, script.execFn(fn, [given])))
    if (typeof result !== 'object' || result === null || Array.isArray(result))
      throw new Error('It gave no record.')
    // What it gave is drawn like an answer of the server.
    return parseAnswer(JSON.stringify(result))
  }
  catch (error) {
    console.warn(`The plugin "${plugin.name}" has failed, and changes nothing here:`, error)
    return record
  }
}

function inTime<T>(script: LumiScript, work: Promise<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    let left = patience
    const clock = setInterval(() => {
      if (!hasOpenDialog(script.context) && --left === 0)
        reject(new Error('It took too long.'))
    }, 1000)
    work.then(resolve, reject).finally(() => clearInterval(clock))
  })
}
