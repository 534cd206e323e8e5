import type { LumiScriptOptions } from './LumiScript'
import type { ScriptValue } from './values'
import { LumiScript } from './LumiScript'
import { parse } from './parser/parse'
import { valToString } from './textForms'

/** Runs a program. Gives the pretty text of its last value, or the message of its failure. */
export async function resultOf(source: string, vars: Record<string, ScriptValue> = {}, options: LumiScriptOptions = {}): Promise<string> {
  let result = ''
  const end = ({ val }: { val: ScriptValue }) => {
    result = valToString(val, true)
  }
  try {
    await new LumiScript(vars, { log: { end }, ...options }).exec(parse(source))
    return result
  }
  catch (error) {
    return (error as Error).message
  }
}
