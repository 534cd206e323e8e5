import type { ScriptValue } from '../values'
import { basics } from './basics'
import { lists } from './lists'
import { numbers } from './numbers'
import { objects } from './objects'
import { texts } from './texts'
import { timers } from './timers'

/** What every program can call. */
export const std: Record<string, ScriptValue> = { ...basics, ...numbers, ...texts, ...lists, ...objects, ...timers }
