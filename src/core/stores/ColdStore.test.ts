/*
 * Checks that refs of one setting change together until their scope ends.
 */
import { expect, it } from 'vitest'
import { effectScope } from 'vue'
import { ColdStore } from './ColdStore'

it('follows a setting in every place that shows it, for as long as it is shown', () => {
  const page = effectScope()
  const [shown, elsewhere] = [page.run(() => ColdStore.ref('mediaVolume'))!, ColdStore.ref('mediaVolume')]
  ColdStore.set('mediaVolume', 0.7)
  // Ends only the watcher of `shown`, which stays at 0.7; `elsewhere` belongs to no scope and goes
  // on to 0.9.
  page.stop()
  ColdStore.set('mediaVolume', 0.9)
  expect([shown.value, elsewhere.value, ColdStore.get('mediaVolume')]).toEqual([0.7, 0.9, 0.9])
})
