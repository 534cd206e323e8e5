import { ColdStore } from '@/core/stores/ColdStore'

/** Their code is large, and few people have any. One that fails disturbs no other. */
export function startPlugins(): void {
  for (const plugin of ColdStore.get('plugins')) {
    if (plugin.active) {
      import('@/plugins/startPlugin')
        .then(({ install }) => install(plugin))
        .catch(error => console.warn(`The plugin "${plugin.name}" has failed:`, error))
    }
  }
}
