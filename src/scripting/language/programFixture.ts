import type { Result } from './Evaluation'
import type { LumiScriptOptions } from './LumiScript'
import type { ScriptValue } from './values'
import { after, stepOf } from './Evaluation'
import { LumiScript } from './LumiScript'
import { parse } from './parser/parse'
import { valToString } from './textForms'

/** Each of its steps has to wait, as if for an answer of the server. */
export class WaitingScript extends LumiScript {
  override _eval(...step: Parameters<LumiScript['_eval']>): Result {
    return after(stepOf(Promise.resolve()), () => super._eval(...step))
  }
}

/** Runs a program. Gives the pretty text of its last value, or the message of its failure. */
export async function resultOf(source: string, vars: Record<string, ScriptValue> = {}, options: LumiScriptOptions = {}, Interpreter = LumiScript): Promise<string> {
  let result = ''
  const end = ({ val }: { val: ScriptValue }) => {
    result = valToString(val, true)
  }
  try {
    await new Interpreter(vars, { log: { end }, ...options }).exec(parse(source))
    return result
  }
  catch (error) {
    return (error as Error).message
  }
}
