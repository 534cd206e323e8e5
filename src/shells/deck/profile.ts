import type { DeckChange } from './deck'
import type { Deck } from '@/settings/deckStore'
import { readonly, ref, shallowRef, watch } from 'vue'
import { $i } from '@/core/account/account'
import { apiRequest, isAPIError } from '@/core/api/request'
import { requestDeletion } from '@/core/api/requestDeletion'
import { finishBeforeReload, reloadApp, sendBeforeLeaving } from '@/core/client'
import { mayLose } from '@/core/popups/mayLose'
import { RegistryWrites } from '@/core/stores/RegistryWrites'
import { appStream, mainChannelConnection } from '@/core/stream/appStream'
import { throttle } from '@/core/throttle'
import { deckStore } from '@/settings/deckStore'
import { isSame, joinDecks } from './joinDecks'
import { mendDeck } from './mendDeck'

// The deck that is shown. It's drawn as this device knows it, and kept with the account as a profile, by name. Several
// devices may show it: each takes over what the others do, and joins it with what it hasn't told them yet.

const scope = ['client', 'deck', 'profiles']
const empty: Deck = { columns: [], layout: [] }

/** Another one comes with a reload. */
export const { profile } = deckStore.state

// Who couldn't save something wants it saved, and not replaced by what the server has.
const writes = new RegistryWrites(scope, `panvex::deck::profiles::unsaved::${$i?.id}`)
const unanswered = writes.unsaved.get(profile)

const stored = mendDeck(deckStore.state)
const copy = deckStore.state.copy ?? { profile }
const isOurs = copy.profile === profile

/** What the server has, as far as it has told: all that differs from it was done here. */
let common = isOurs ? mendDeck(copy.common ?? stored) : empty

/** The profile as this device left it, nothing where it knows only another one. */
const shown = shallowRef(isOurs ? stored : unanswered ? mendDeck(unanswered.value) : empty)
const status = ref<'loading' | 'failed' | 'ready'>('loading')
export const deck: Readonly<typeof shown> = shown
export const deckStatus = readonly(status)

/** Whether this device has heard of all that others did: else it would undo that with what it sends. */
let isCurrent = false

let lastWrite: Promise<void> | undefined
let isDeleted = false

function send(name: string, deck: Deck): void {
  lastWrite = writes.send(name, deck, null).then((isTaken) => {
    const isLatest = name === profile ? deck === shown.value : name === deckStore.state.copy?.profile
    // The next connection begins with what others have done meanwhile.
    if (name === profile && isTaken === undefined)
      writes.forget(name)
    else if (isTaken !== false && isLatest)
      deckStore.set('copy', { profile: name })
  })
  finishBeforeReload(lastWrite)
}

// Its last change may not have reached the server, and this device will soon forget it.
if (!isOurs && copy.common)
  send(copy.profile, stored)

/** What the server has, or will have when it gets what was sent from here. */
let told = common

// Whoever has nothing new to tell stays silent: it would only replace what another device has just said.
const save = throttle(1000, () => {
  if (isCurrent && !isDeleted && !isSame(shown.value, told))
    send(profile, told = shown.value)
})
sendBeforeLeaving(save.flush)

function keep(next: Deck): void {
  shown.value = next
  deckStore.setTogether({ ...next, copy: next === common ? { profile } : { profile, common } })
}

/** All that people do to their columns comes through here. */
export function changeDeck(change: DeckChange): void {
  // In the form in which the server's decks are compared with it.
  const next = mendDeck(change(shown.value))
  if (isSame(next, shown.value))
    return
  keep(next)
  save()
}

// Another window of this device may show the same deck.
const { columns, layout } = deckStore.reactiveState
watch([columns, layout], ([columns, layout]) => {
  if (deckStore.state.copy?.profile === profile && (columns !== shown.value.columns || layout !== shown.value.layout))
    shown.value = mendDeck({ columns, layout })
})

/** Shows what the server has, and tells it what it lacks. */
function takeOver(theirs: Deck, isEcho = false): void {
  const next = isEcho ? shown.value : joinDecks(common, shown.value, theirs)
  common = isSame(next, theirs) ? next : theirs
  status.value = 'ready'
  isCurrent = true
  keep(next)
  // What is still on its way from here is newer.
  if (writes.isWaiting(profile))
    return
  told = theirs
  // Two devices that join the same decks in step would answer each other without end.
  if (next !== common)
    setTimeout(save, isEcho ? Math.random() * 1000 : 0)
}

/** How often the server has told of the profile by itself. An answer that was under way then is older. */
let news = 0

mainChannelConnection?.on('registryUpdated', ({ scope: changed, key, value }) => {
  if (key !== profile || !isSame(changed, scope))
    return
  news++
  takeOver(mendDeck(value), writes.takeEcho(profile, value))
})

export async function loadDeckProfile(): Promise<void> {
  if (status.value === 'failed')
    status.value = 'loading'
  const before = news
  try {
    const theirs = mendDeck(await apiRequest('i/registry/get', { scope, key: profile }))
    if (news === before)
      takeOver(theirs)
  }
  catch (error) {
    if (isAPIError(error) && error.code === 'NO_SUCH_KEY') {
      // The first profile begins with what is there, others with nothing.
      takeOver(profile === 'default' ? shown.value : empty)
      if (profile === 'default')
        send(profile, shown.value)
    }
    else if (!isCurrent) {
      console.warn('The deck could not be loaded:', error)
      status.value = 'failed'
    }
  }
}

// Nobody repeats what other devices did while there was no connection.
appStream.on('_disconnected_', () => void (isCurrent = false))
appStream.on('_connected_', () => {
  if (status.value !== 'loading')
    void loadDeckProfile()
})

export const listDeckProfiles = (): Promise<string[]> => apiRequest('i/registry/keys', { scope })

export async function openDeckProfile(name: string): Promise<void> {
  if (!await mayLose())
    return
  save.flush()
  deckStore.set('profile', name)
  await reloadApp()
}

/** Goes back to the default profile, unless the server refuses. */
export async function deleteDeckProfile(): Promise<void> {
  isDeleted = true
  try {
    // What arrives later would bring the profile back.
    await lastWrite
    await requestDeletion('i/registry/remove', { scope, key: profile })
  }
  catch (error) {
    isDeleted = false
    if (deckStore.state.copy?.common)
      save()
    throw error
  }
  writes.forget(profile)
  if (profile !== 'default')
    keep(common = empty)
  await openDeckProfile('default')
}
