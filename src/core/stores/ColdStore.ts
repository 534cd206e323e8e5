import type { Ref } from 'vue'
import type { Theme } from '../theme/theme'
import { onScopeDispose, shallowRef } from 'vue'
import { readStored, storeOrTell } from '../storage'
import { darkBaseTheme, lightBaseTheme } from '../theme/baseThemes'

/** The sound for one kind of event; `type` names a sound file, null or "None" is silence. */
export interface SoundSetting {
  type: string | null
  volume: number
}

export interface InstalledPlugin {
  id: string
  /** the account that has installed it; earlier versions didn't note it */
  installerId?: string
  active: boolean
  name: string
  version: string | number
  author: string
  description?: string
  permissions?: string[]
  /** The form of the plugin's own settings. */
  config?: Record<string, Record<string, unknown>>
  configData: Record<string, unknown>
  token: string | null
  /** who has granted the token */
  tokenUserId?: string
  /** The serialised syntax tree; the source text isn't kept. */
  ast: unknown[]
}

const silence: SoundSetting = { type: 'None', volume: 0 }

const defaults = {
  lightTheme: lightBaseTheme as Theme,
  darkTheme: darkBaseTheme as Theme,
  syncDeviceDarkMode: true as boolean,
  materialYouEnabled: false as boolean,
  plugins: [] as InstalledPlugin[],
  mediaVolume: 0.5 as number,
  sound_masterVolume: 0.3 as number,
  sound_note: silence,
  sound_noteMy: silence,
  sound_notification: silence,
  sound_chat: silence,
  sound_chatBg: silence,
  sound_antenna: silence,
  sound_channel: silence,
}

type Settings = typeof defaults
type Watcher = (value: never) => void

const watchers = new Set<readonly [name: keyof Settings, callback: Watcher]>()

function tellWatchers(name: string, value: unknown) {
  for (const [watched, callback] of watchers) {
    if (watched === name)
      callback(value as never)
  }
}

/** Settings of this device that are large or seldom read: each read goes to the storage, nothing is kept in memory. */
export const ColdStore = {
  default: defaults,

  /** The default is handed out itself: to change what you got, store a changed copy. */
  get<K extends keyof Settings>(name: K): Settings[K] {
    const stored = readStored(`orux:${name}`) as Settings[K] | undefined
    return stored === undefined ? defaults[name] : stored
  },

  /** Tells whether there was room for it. */
  set<K extends keyof Settings>(name: K, value: Settings[K]): boolean {
    if (value === undefined) {
      console.error(`attempt to store undefined value for key '${name}'`)
      return false
    }
    const isStored = storeOrTell(`orux:${name}`, value)
    tellWatchers(name, value)
    return isStored
  },

  /** Calls back after each change. Returns the function that ends it. */
  watch<K extends keyof Settings>(name: K, callback: (value: Settings[K]) => void): () => void {
    const watcher = [name, callback] as const
    watchers.add(watcher)
    return () => watchers.delete(watcher)
  },

  /** Follows the setting for as long as the component that asks for it, or the page, lives. */
  ref<K extends keyof Settings>(name: K): Ref<Settings[K]> {
    const cell: Ref<Settings[K]> = shallowRef(ColdStore.get(name))
    onScopeDispose(ColdStore.watch(name, value => cell.value = value), true)
    return cell
  },

  makeGetterSetter<K extends keyof Settings>(name: K): { get: () => Settings[K], set: (value: Settings[K]) => void } {
    const cell = ColdStore.ref(name)
    return {
      get: () => cell.value,
      set: value => ColdStore.set(name, value),
    }
  },
}

// Another window of this browser may change a setting, too.
addEventListener('storage', ({ key }) => {
  const name = key?.startsWith('orux:') && key.slice('orux:'.length)
  if (name && Object.hasOwn(defaults, name))
    tellWatchers(name, ColdStore.get(name as keyof Settings))
})
