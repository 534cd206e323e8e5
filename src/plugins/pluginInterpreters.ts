import type { LumiScript } from '@/scripting/language/LumiScript'

/** The plugins that have been started, by id. */
export const pluginInterpreters = new Map<string, LumiScript>()
