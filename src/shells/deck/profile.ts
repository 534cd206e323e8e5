import type { DeckChange } from './deck'
import type { Deck, DeckCopy } from '@/settings/deckStore'
import { readonly, ref, shallowRef, watch } from 'vue'
import { $i } from '@/core/account/account'
import { apiRequest, isAPIError } from '@/core/api/request'
import { finishBeforeReload, reloadApp, sendBeforeLeaving } from '@/core/client'
import { RegistryWrites } from '@/core/stores/RegistryWrites'
import { appStream } from '@/core/stream/appStream'
import { throttle } from '@/core/throttle'
import { deckStore } from '@/settings/deckStore'
import { addDeckColumn } from './deck'
import { mendDeck } from './mendDeck'

// The deck that is shown. It's drawn as this device knows it, and kept with the account as a profile, by name.

const scope = ['client', 'deck', 'profiles']
const empty: Deck = { columns: [], layout: [] }

/** Another one comes with a reload. */
export const { profile } = deckStore.state

// Who couldn't save something wants it saved, and not replaced by what the server has.
const writes = new RegistryWrites(scope, `panvex::deck::profiles::unsaved::${$i?.id}`, () => {})
const unanswered = writes.unsaved.get(profile)

const stored = mendDeck(deckStore.state)
const copy = deckStore.state.copy ?? { profile, state: stored.columns.length ? 'saved' : 'begun' }
const isOurs = copy.profile === profile
/** The profile as this device left it, nothing where it knows only another one. */
const initial = isOurs ? stored : unanswered ? mendDeck(unanswered.value) : empty
const wasLoaded = isOurs ? copy.state !== 'begun' : !!unanswered

const shown = shallowRef(initial)
const status = ref<'loading' | 'failed' | 'ready'>('loading')
export const deck: Readonly<typeof shown> = shown
export const deckStatus = readonly(status)

/** What people do before the server has told what the profile holds. It's done again on the answer. */
const early: DeckChange[] = []
if (!wasLoaded)
  early.push(loaded => initial.columns.reduce(addDeckColumn, loaded))

let lastWrite: Promise<void> | undefined
let isDeleted = false

function send(name: string, deck: Deck): void {
  lastWrite = writes.send(name, deck, null).then((isAccepted) => {
    const isLatest = name === profile ? deck === shown.value : name === deckStore.state.copy?.profile
    if (isAccepted && isLatest)
      deckStore.set('copy', { profile: name, state: 'saved' })
  })
  finishBeforeReload(lastWrite)
}

// Its last change may not have reached the server, and this device will soon forget it.
if (!isOurs && copy.state === 'changed')
  send(copy.profile, stored)

const save = throttle(1000, () => {
  if (!isDeleted)
    send(profile, shown.value)
})
sendBeforeLeaving(save.flush)

function keep(next: Deck, state: DeckCopy['state']): void {
  shown.value = next
  deckStore.setTogether({ ...next, copy: { profile, state } })
}

/** All that people do to their columns comes through here. */
export function changeDeck(change: DeckChange): void {
  const next = change(shown.value)
  if (next === shown.value)
    return
  const isKnown = status.value === 'ready'
  keep(next, isKnown || wasLoaded ? 'changed' : 'begun')
  if (isKnown)
    save()
  else
    early.push(change)
}

// Another window of this device may show the same deck.
const { columns, layout } = deckStore.reactiveState
watch([columns, layout], ([columns, layout]) => {
  if (deckStore.state.copy?.profile === profile && (columns !== shown.value.columns || layout !== shown.value.layout))
    shown.value = mendDeck({ columns, layout })
})

function begin(loaded: Deck, isUnsaved: boolean): void {
  const next = early.splice(0).reduce((deck, change) => change(deck), loaded)
  const mustSave = isUnsaved || next !== loaded
  status.value = 'ready'
  keep(next, mustSave ? 'changed' : 'saved')
  if (mustSave)
    save()
}

const isMissing = (error: unknown) => isAPIError(error) && error.code === 'NO_SUCH_KEY'

export async function loadDeckProfile(): Promise<void> {
  if (wasLoaded && (copy.state === 'changed' || unanswered))
    return begin(initial, true)
  status.value = 'loading'
  try {
    begin(mendDeck(await apiRequest('i/registry/get', { scope, key: profile })), false)
  }
  catch (error) {
    if (isMissing(error)) {
      // The first profile begins with what is there, others with nothing.
      const isFirst = profile === 'default'
      return begin(isFirst ? initial : empty, isFirst)
    }
    console.warn('The deck could not be loaded:', error)
    status.value = 'failed'
  }
}

appStream.on('_connected_', () => {
  if (status.value === 'failed')
    void loadDeckProfile()
})

export const listDeckProfiles = (): Promise<string[]> => apiRequest('i/registry/keys', { scope })

export function openDeckProfile(name: string): Promise<void> {
  save.flush()
  deckStore.set('profile', name)
  return reloadApp()
}

/** Goes back to the default profile, unless the server refuses. */
export async function deleteDeckProfile(): Promise<void> {
  isDeleted = true
  try {
    // What arrives later would bring the profile back.
    await lastWrite
    await apiRequest('i/registry/remove', { scope, key: profile }).catch(error => isMissing(error) || Promise.reject(error))
  }
  catch (error) {
    isDeleted = false
    if (deckStore.state.copy?.state === 'changed')
      save()
    throw error
  }
  writes.forget(profile)
  if (profile !== 'default')
    keep(empty, 'saved')
  await openDeckProfile('default')
}
