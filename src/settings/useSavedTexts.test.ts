/*
 * Takes two texts through an edit during a save, a change from elsewhere and a save that takes
 * nothing.
 */
import { expect, it } from 'vitest'
import { nextTick, reactive } from 'vue'
import { useSavedTexts } from './useSavedTexts'

it('loses nothing that is typed during a save, and follows others where nothing is typed', async () => {
  const saved = reactive({ soft: 'a', hard: 'b' })
  const { texts, edit, isEdited, save } = useSavedTexts(() => ({ ...saved }))
  edit('soft', 'a ')
  edit('hard', 'b1')
  await save(async (sent) => {
    // Comes after `sent` was copied: 'b1' is saved, while 'b12' stays an edit.
    edit('hard', 'b12')
    // 'a ' is stored as 'a', which the screen then takes over.
    Object.assign(saved, { soft: sent.soft.trim(), hard: sent.hard })
    return ['soft', 'hard']
  })
  expect([{ ...texts }, isEdited()]).toEqual([{ soft: 'a', hard: 'b12' }, true])

  Object.assign(saved, { soft: 'of another window', hard: 'of another window' })
  await nextTick()
  expect({ ...texts }).toEqual({ soft: 'of another window', hard: 'b12' })

  await save(async () => [])
  expect([texts.hard, isEdited()]).toEqual(['b12', true])
})
