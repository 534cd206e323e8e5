import type { Ref } from 'vue'
import { shallowRef } from 'vue'
import { $i } from '../account/account'
import { apiRequest } from '../api/request'
import { finishBeforeReload } from '../client'
import { isRecord } from '../isRecord'
import { readStored, storeOrTell, writeStored } from '../storage'
import { appStream, mainChannelConnection } from '../stream/appStream'
import { RegistryWrites } from './RegistryWrites'

/** Where a preference lives: on this device for everybody, on it for one account, or with the account on the server. */
export type PreferencePlace = 'device' | 'deviceAccount' | 'account'

export interface PreferenceDefinition<T = unknown> {
  where: PreferencePlace
  default: T
  /** Other windows that are open keep theirs, also over a reload. */
  isOfWindow?: boolean
  /** It's read when the client starts: whoever changes it is asked for a reload. */
  needsReload?: boolean
  /** Backups of the preferences hold it. */
  isBackedUp?: boolean
}

type Definitions = Record<string, PreferenceDefinition>
type StoredRecord = Record<string, unknown>

export class PreferenceStore<D extends Definitions> {
  readonly keyForLocalStorage: `panvex::${string}`
  /** The current values. Reading one doesn't subscribe the reader to its changes. */
  readonly state: { [K in keyof D]: D[K]['default'] }
  readonly reactiveState: { readonly [K in keyof D]: Readonly<Ref<D[K]['default']>> }

  /** none for visitors */
  private readonly writes: RegistryWrites | null
  /** What has changed while an answer of the registry is on its way, which doesn't know of it. */
  private changedMeanwhile: Set<string> | null = null
  /** whether the registry has told what it has */
  private isKnown = false

  constructor(readonly key: string, readonly def: D) {
    this.keyForLocalStorage = `panvex::${key}`
    this.writes = $i && new RegistryWrites(['client', key], `${this.keyForLocalStorage}::unsaved::${$i.id}`, (name, former) => {
      this.takeOver(name, former)
      void this.fetchFromRegistry()
    })

    const unsaved = [...this.writes?.unsaved ?? []].map(([name, { value }]) => [name, value])
    const stored = {
      device: this.read('device'),
      deviceAccount: this.read('deviceAccount'),
      account: { ...this.read('account'), ...Object.fromEntries(unsaved) },
    }
    const ofWindow = this.keepForWindow()
    const values = Object.entries(def).map(([name, definition]) => [name, valueIn(Object.hasOwn(ofWindow, name) ? ofWindow : stored[definition.where], name, definition)])
    this.state = Object.fromEntries(values)
    this.reactiveState = Object.fromEntries(values.map(([name, value]) => [name, shallowRef(value)]))

    addEventListener('storage', (event) => {
      const where = (['device', 'deviceAccount'] as const).find(where => event.key !== null && event.key === this.storageKey(where))
      if (where)
        this.followOtherWindow(where)
    })
    if (!$i)
      return
    setTimeout(() => this.fetchFromRegistry(), 1)
    // Nobody repeats what other devices changed while the connection was lost.
    appStream.on('_reconnected_', () => this.fetchFromRegistry())
    // Whoever starts in a tunnel learns of it only now.
    appStream.on('_connected_', () => {
      if (!this.isKnown && !this.changedMeanwhile)
        void this.fetchFromRegistry()
    })
    mainChannelConnection?.on('registryUpdated', ({ scope, key: name, value }) => {
      if (scope.length === 2 && scope[0] === 'client' && scope[1] === key && Object.hasOwn(def, name) && def[name]!.where === 'account')
        this.receive(name, value)
    })
  }

  set<K extends keyof D & string>(name: K, value: D[K]['default']): void {
    void this.save(name, value)
  }

  /** Sets it, and resolves with whether it stays: the server may refuse what belongs to the account, and people are told so. */
  async save<K extends keyof D & string>(name: K, value: D[K]['default']): Promise<boolean> {
    const { where } = this.def[name]!
    const former = this.state[name]
    this.apply(name, value)
    this.write(where, name, value)
    if (where !== 'account' || !this.writes)
      return true
    return this.send(this.writes, name, value, former)
  }

  private async send(writes: RegistryWrites, name: string, value: unknown, former: unknown): Promise<boolean> {
    const sent = writes.send(name, value, former)
    finishBeforeReload(sent)
    const isTaken = await sent
    // Only the registry knows whether it has got there.
    if (isTaken === undefined)
      void this.fetchFromRegistry()
    return isTaken !== false
  }

  /** Sets several with one entry of the storage for each place. False, with nothing set, when there is no room for them. */
  setTogether(values: Partial<{ [K in keyof D]: D[K]['default'] }>): boolean {
    const given = Object.entries(values)
    const fits = (['device', 'deviceAccount', 'account'] as const).every((where) => {
      const key = this.storageKey(where)
      const own = given.filter(([name]) => this.def[name]!.where === where)
      return !key || !own.length || writeStored(key, { ...this.read(where), ...Object.fromEntries(own) })
    })
    if (!fits)
      return false
    for (const [name, value] of given) {
      const former = this.state[name]
      this.apply(name, value)
      if (this.writes && this.def[name]!.where === 'account')
        void this.send(this.writes, name, value, former)
    }
    return true
  }

  /** For a list: the current one is left as it is. */
  push<K extends keyof D & string>(name: K, item: D[K]['default'] extends (infer Item)[] ? Item : never): void {
    this.set(name, [...this.state[name] as unknown[], item])
  }

  reset(name: keyof D & string): void {
    this.set(name, this.def[name]!.default)
  }

  /** For `computed`, behind a form control. The converters let it show a preference inverted, say. */
  makeGetterSetter<K extends keyof D & string, Shown = D[K]['default']>(
    name: K,
    toShown: (value: D[K]['default']) => Shown = value => value as Shown,
    fromShown: (shown: Shown) => D[K]['default'] = shown => shown,
  ): { get: () => Shown, set: (shown: Shown) => void } {
    return {
      get: () => toShown(this.reactiveState[name].value),
      set: shown => this.set(name, fromShown(shown)),
    }
  }

  /** Gives what this window had before a reload. */
  private keepForWindow(): StoredRecord {
    const key = `${this.keyForLocalStorage}::${$i?.id}`
    const keep = () => {
      const own = Object.entries(this.state).filter(([name]) => this.def[name]!.isOfWindow)
      sessionStorage.setItem(key, JSON.stringify(Object.fromEntries(own)))
    }
    addEventListener('pagehide', keep)
    // A phone drops what lies in the background without a word.
    document.addEventListener('visibilitychange', keep)
    return JSON.parse(sessionStorage.getItem(key) ?? '{}')
  }

  private apply(name: string, value: unknown): void {
    const state: StoredRecord = this.state
    const cells = this.reactiveState as Record<string, Ref<unknown>>
    state[name] = value
    cells[name]!.value = value
    this.changedMeanwhile?.add(name)
  }

  private async fetchFromRegistry(): Promise<void> {
    const changed = this.changedMeanwhile = new Set()
    // It may have what is on its way, or not yet.
    await this.writes!.answered()
    const registry = await apiRequest('i/registry/get-all', { scope: ['client', this.key] }).catch(() => null)
    // A later request knows more.
    if (this.changedMeanwhile !== changed)
      return
    this.changedMeanwhile = null
    if (!registry)
      return
    this.isKnown = true
    const before = this.read('account')
    const cache: StoredRecord = {}
    for (const [name, definition] of Object.entries(this.def)) {
      if (definition.where !== 'account')
        continue
      const value = valueIn(registry, name, definition)
      const isOurs = changed.has(name) || this.writes!.resume(name, value)
      const source = isOurs ? before : registry
      if (Object.hasOwn(source, name))
        cache[name] = source[name]
      if (!isOurs)
        this.apply(name, value)
    }
    writeStored(this.storageKey('account')!, cache)
  }

  private followOtherWindow(where: PreferencePlace): void {
    const stored = this.read(where)
    for (const [name, definition] of Object.entries(this.def)) {
      const value = valueIn(stored, name, definition)
      if (definition.where === where && !definition.isOfWindow && JSON.stringify(value) !== JSON.stringify(this.state[name]))
        this.apply(name, value)
    }
  }

  private receive(name: string, value: unknown): void {
    const writes = this.writes!
    // While an echo is still to come, whatever else comes is older.
    if (writes.takeEcho(name, value) || writes.isWaiting(name) || writes.resume(name, value) || this.state[name] === value)
      return
    this.takeOver(name, valueIn({ [name]: value }, name, this.def[name]!))
  }

  private takeOver(name: string, value: unknown): void {
    this.apply(name, value)
    this.write('account', name, value)
  }

  private storageKey(where: PreferencePlace): `panvex::${string}` | null {
    if (where === 'device')
      return this.keyForLocalStorage
    if (!$i)
      return null
    return `${this.keyForLocalStorage}::${where === 'account' ? 'cache::' : ''}${$i.id}`
  }

  private read(where: PreferencePlace): StoredRecord {
    const key = this.storageKey(where)
    const record = key && readStored(key)
    return typeof record === 'object' && record !== null ? record : {}
  }

  private write(where: PreferencePlace, name: string, value: unknown): void {
    const key = this.storageKey(where)
    if (!key)
      return
    // Those of the account are also on the server.
    const store = where === 'account' ? writeStored : storeOrTell
    store(key, { ...this.read(where), [name]: value })
  }
}

/** A damaged value counts as none. */
function valueIn(source: StoredRecord, name: string, { where, default: byDefault }: PreferenceDefinition): unknown {
  return isOfItsType(source[name], byDefault, where === 'account') ? source[name] : byDefault
}

/** Other programs write into the account's registry, too: there only texts and lists can be told from what they mean. */
function isOfItsType(value: unknown, byDefault: unknown, isOfRegistry: boolean): boolean {
  const isOwnRecord = (value: unknown) => !isOfRegistry && isRecord(value)
  // What is nothing at first is a text later, or a record.
  if (byDefault === null)
    return value === null || typeof value === 'string' || isOwnRecord(value)
  if (!Array.isArray(byDefault))
    return typeof value === typeof byDefault && isRecord(value) === isRecord(byDefault)
  return Array.isArray(value) && value.every(item => typeof item === 'string' || (!byDefault.length && (Array.isArray(item) || isOwnRecord(item))))
}
