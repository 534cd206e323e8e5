import { ColdStore } from '@/core/stores/ColdStore'

/** Their code is large, and few people have any. One that fails disturbs no other. */
export async function startPlugins(): Promise<void> {
  if (!ColdStore.get('plugins').length)
    return
  const { ownPlugins } = await import('@/plugins/installedPlugins')
  for (const plugin of await ownPlugins()) {
    if (plugin.active) {
      import('@/plugins/startPlugin')
        .then(({ install }) => install(plugin))
        .catch(error => console.warn(`The plugin "${plugin.name}" has failed:`, error))
    }
  }
}
