import type { Conversion } from './conversions'
import type { StoredTextKey } from '@/core/storage'
import type { PreferenceDefinition, PreferenceStore } from '@/core/stores/PreferenceStore'
import { onScopeDispose, shallowRef } from 'vue'
import { readStored, removeStored, storeOrTell } from '@/core/storage'
import { ColdStore } from '@/core/stores/ColdStore'
import { $store } from '@/core/stores/preferences'
import { askForReload } from './askForReload'

// Values for `FormFields` that live on this device or with the account's preferences. Each is stored as soon as it changes.

type Preferences = typeof $store.state
type Conversions = { [Name in keyof Preferences]?: Conversion<Preferences[Name], any> }
type Shown<C, Stored> = C extends Conversion<any, infer Value> ? Value : Stored

interface Accessor { get: () => unknown, set: (value: never) => void }

function recordOf(names: readonly string[], accessorOf: (name: string) => Accessor): object {
  return Object.defineProperties({}, Object.fromEntries(names.map(name => [name, { enumerable: true, ...accessorOf(name) }])))
}

/** All preferences, by name. Whoever changes one that the start reads is asked for a reload. */
export function preferenceValues<C extends Conversions = object>(conversions?: C) {
  return recordOf(Object.keys($store.def), (key) => {
    const name = key as keyof Preferences
    const { show, store } = (conversions as Record<string, Conversion<any, any>> | undefined)?.[name] ?? {}
    const { get, set } = $store.makeGetterSetter(name, show, store)
    return {
      get,
      set(value) {
        set(value)
        if ($store.def[name].needsReload)
          void askForReload()
      },
    }
  }) as { [Name in keyof Preferences]: Name extends keyof C ? Shown<C[Name], Preferences[Name]> : Preferences[Name] }
}

/** All that a store beside the usual preferences keeps, by name. */
export function storeValues<D extends Record<string, PreferenceDefinition>>(store: PreferenceStore<D>) {
  return recordOf(Object.keys(store.def), name => store.makeGetterSetter(name)) as PreferenceStore<D>['state']
}

type ColdSettings = typeof ColdStore.default

/** Some settings of the `ColdStore`, for as long as the calling component lives. */
export function coldValues<Name extends keyof ColdSettings>(...names: Name[]) {
  return recordOf(names, name => ColdStore.makeGetterSetter(name as Name)) as Pick<ColdSettings, Name>
}

/** Plain entries of the storage, which the start reads. Null stands for none: storing it removes the entry. */
export function plainValues<C extends { [Key in StoredTextKey]?: Conversion<string | null, any> }>(conversions: C) {
  return recordOf(Object.keys(conversions), (name) => {
    const key = name as StoredTextKey
    const { show, store } = conversions[key]!
    const stored = shallowRef(readStored(key) ?? null)
    const follow = (event: StorageEvent) => void (event.key === key && (stored.value = event.newValue))
    addEventListener('storage', follow)
    onScopeDispose(() => removeEventListener('storage', follow), true)
    return {
      get: () => show(stored.value),
      set(value) {
        stored.value = store(value)
        if (stored.value === null)
          removeStored(key)
        else
          storeOrTell(key, stored.value)
      },
    }
  }) as { [Key in keyof C]: Shown<C[Key], never> }
}
