/*
 * Checks whose plugins are given out when several people share a device, and what is stored
 * afterwards.
 */
import type { InstalledPlugin } from '@/core/stores/ColdStore'
import { set } from 'idb-keyval'
import { expect, it } from 'vitest'
import { ColdStore } from '@/core/stores/ColdStore'

it('gives people the plugins of all their accounts, and those that nobody else is known to have installed', async () => {
  localStorage.setItem('account', JSON.stringify({ id: 'amy', token: 'a' }))
  await set('accounts', [{ id: 'amys_other', token: 'o' }])
  // Imported only now, since a static import would run before the accounts are in storage.
  const { ownPlugins } = await import('./installedPlugins')
  const installers = ['amy', 'amys_other', 'bob', undefined]
  ColdStore.set('plugins', installers.map(installerId => ({ id: `of ${installerId}`, installerId }) as InstalledPlugin))
  expect((await ownPlugins()).map(({ id }) => id)).toEqual(['of amy', 'of amys_other', 'of undefined'])
  // Bob's plugin is left out above but stays stored, and the one without an installer now belongs
  // to amy.
  expect(ColdStore.get('plugins').map(({ installerId }) => installerId)).toEqual(['amy', 'amys_other', 'bob', 'amy'])
})
