import type { InstalledPlugin } from '@/core/stores/ColdStore'
import { v4 as uuid } from 'uuid'
import { $i } from '@/core/account/account'
import { LumiScript } from '@/scripting/language/LumiScript'
import { parse } from '@/scripting/language/parser/parse'
import { serialize } from '@/scripting/language/serialize'
import { knownPermissions } from './installedPlugins'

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
  const wanted = Array.isArray(about.permissions) ? knownPermissions(about.permissions) : undefined
  return { id: uuid(), installerId: $i?.id, name, version, author, description, permissions: wanted, config, active: true, configData: {}, token: null, ast: serialize(program) }
}

function parseProgram(source: string) {
  try {
    return parse(source)
  }
  catch {
    throw new PluginError('Syntax error :(')
  }
}
