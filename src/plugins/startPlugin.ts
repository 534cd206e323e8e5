/*
 * Builds an interpreter for an installed plugin, registers it under the plugin's id, and then runs
 * the plugin's stored program in it.
 */
import type { InstalledPlugin } from '@/core/stores/ColdStore'
import { i18n } from '@/locales/i18n'
import { createInterpreter } from '@/scripting/createInterpreter'
import { deserialize } from '@/scripting/language/serialize'
import { valToString } from '@/scripting/language/textForms'
import { createPluginEnv } from './createPluginEnv'
import { tokenOf } from './installedPlugins'
import { pluginInterpreters } from './pluginInterpreters'

/** Starts a plugin. It runs until the page reloads, or the account changes. */
export async function install(plugin: InstalledPlugin): Promise<void> {
  console.info('Plugin installed:', plugin.name, `v${plugin.version}`)
  const script = createInterpreter({
    asker: i18n.t('scriptOfPlugin', { name: plugin.name }),
    storageKey: `plugins:${plugin.id}`,
    token: tokenOf(plugin),
    globals: createPluginEnv(plugin),
    out: value => console.info(`${plugin.name}:`, valToString(value)),
  })
  // Registered before the program runs: `rewriteBy` finds the interpreter by this id and reads its
  // `stop` without asking whether there is one.
  pluginInterpreters.set(plugin.id, script)
  await script.exec(deserialize(plugin.ast))
}
