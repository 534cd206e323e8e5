/*
 * Checks that list items stored in sessionStorage under a history key come back through readPlaces
 * and takeKeptItems.
 */
import { expect, it } from 'vitest'
import { readPlaces, takeKeptItems } from './keptPlaces'

// Asking for another list comes first, as a refusal must not use up the key.
it('gives back once what a list showed before a reload, and then leaves it to the server', () => {
  const items = [{ id: 'a' }]
  sessionStorage.setItem('places', JSON.stringify({ places: { home: { top: 900, rows: [{ key: 'a', top: 40 }], list: 'notes', items } } }))
  history.replaceState({ key: 'home' }, '')
  readPlaces()
  expect(takeKeptItems('home', 'another')).toBeUndefined()
  expect(takeKeptItems('home', 'notes')).toEqual(items)
  expect(takeKeptItems('home', 'notes')).toBeUndefined()
})
