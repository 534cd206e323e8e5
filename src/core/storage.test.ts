/*
 * Checks against the real `localStorage` how entries are written, read and removed at sign-out. It
 * is emptied before each test, but the accounts noted as leavers live in the module and stay for
 * later tests.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { readStored, removeSignIn, storeNothingOf, writeStored } from './storage'

beforeEach(() => localStorage.clear())

it('keeps each entry in its form, also under a key with a changing part', () => {
  writeStored('lang', 'de-DE')
  writeStored('ui:folder:drive', 't')
  writeStored('lumiscript:widget:count', '3')
  // Only the script's entry is JSON, hence the quotes around its 3; the other two are plain texts.
  expect({ ...localStorage }).toEqual({ 'lang': 'de-DE', 'ui:folder:drive': 't', 'lumiscript:widget:count': '"3"' })
  expect([readStored('lang'), readStored('ui:folder:drive'), readStored('lumiscript:widget:count')]).toEqual(['de-DE', 't', '3'])
})

it('takes a damaged entry for none', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  localStorage.setItem('drafts', '{')
  expect(readStored('drafts')).toBeUndefined()
})

it('leaves to whoever signs out what they chose, and nobody what they were writing', () => {
  const kept = { 'draft:bob:drafts:note': '{}', 'panvex::base::amy': '{}', 'themes:amy': '[]' }
  Object.assign(localStorage, kept, { 'account': '{}', 'drafts': '{}', 'draft:amy:drafts:note': '{}' })
  storeNothingOf('amy')
  removeSignIn()
  // Amy has left by now, so this late write is dropped, though `writeStored` returns true; Bob's
  // draft was never touched.
  writeStored('draft:amy:drafts:note', { updatedAt: '', data: {} })
  expect({ ...localStorage }).toEqual(kept)
})
