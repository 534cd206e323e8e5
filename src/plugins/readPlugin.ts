import type { InstalledPlugin } from '@/core/stores/ColdStore'
import { v4 as uuid } from 'uuid'
import { permissions } from '@/core/api/vocabularies'
import { LumiScript } from '@/scripting/language/LumiScript'
import { parse } from '@/scripting/language/parser/parse'
import { serialize } from '@/scripting/language/serialize'

/** Why a text is no plugin; people read the message. */
export class PluginError extends Error {}

/** Makes a plugin of its text. What it may do is still to be asked. */
export function readPlugin(source: string): InstalledPlugin {
  const program = parseProgram(source)
  const about = LumiScript.collectMetadata(program)?.get(null)
  if (!program || !about)
    throw new PluginError('No metadata found :(')
  const { name, version, author, description, config } = about
  if (name == null || version == null || author == null)
    throw new PluginError('Required property not found :(')
  const wanted = Array.isArray(about.permissions) ? permissions.filter(permission => about.permissions.includes(permission)) : undefined
  return { id: uuid(), name, version, author, description, permissions: wanted, config, active: true, configData: {}, token: null, ast: serialize(program) }
}

function parseProgram(source: string) {
  try {
    return parse(source)
  }
  catch {
    throw new PluginError('Syntax error :(')
  }
}
