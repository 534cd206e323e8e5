import type { Shelf } from './OpenDraft'
import { i18n } from '@/locales/i18n'
import { $i } from '../account/account'
import { readStored, removeStored, storedKeys, storeOrTell } from '../storage'
import { holdWork } from './unsaved'

/** What people know each kind by. Forms say so themselves. */
const names = {
  drafts: () => i18n.ts.note,
  chatDrafts: () => i18n.ts.messaging,
  pageDrafts: () => i18n.ts.pages,
  programs: () => i18n.ts.scratchpad,
  formDrafts: undefined,
}

interface StoredDraft<Content> {
  updatedAt: string
  data: Content
}

/** A draft in the hands of whoever shows it. Nobody else gets it meanwhile, in no window. */
export interface TakenDraft<Content> {
  key: string
  /** none when it has just been begun */
  content?: Content
  letGo: () => void
}

const newKey = (purpose: string) => `${purpose}#${Math.random()}`
export const purposeOf = (key: string): string => key.split('#')[0]!

/**
 * What the account has begun to write and hasn't sent, kept on this device. There can be several drafts for one
 * purpose, from several windows.
 */
export class DraftShelf<Content extends object> implements Shelf<Content> {
  /** Each has an entry of its own: no window writes over another's. */
  private readonly prefix
  /** Those for which the device has no room last as long as the page. */
  private readonly unstored = new Map<string, StoredDraft<Content>>()
  private readonly taken = new Set<string>()
  private lettingGo: Promise<unknown> = Promise.resolve()

  constructor(kind: keyof typeof names) {
    // Programs stay on the device when their author signs out, as all that scripts keep there.
    this.prefix = `draft:${kind === 'programs' ? 'device' : $i?.id}:${kind}:` as const
    holdWork({ isUnsaved: () => this.unstored.size > 0, name: names[kind] })
  }

  /** What was left unfinished for a purpose, if nobody else has it. */
  async take(purpose: string): Promise<Required<TakenDraft<Content>> | undefined> {
    for (const key of this.keysFor(purpose)) {
      const letGo = await this.claim(key)
      // Whoever had it until now may have sent it.
      const content = letGo && this.read(key)
      if (content)
        return { key, content, letGo }
      letGo?.()
    }
  }

  async begin(purpose: string): Promise<TakenDraft<Content>> {
    const key = newKey(purpose)
    return { key, letGo: await this.claim(key) ?? (() => {}) }
  }

  /** What was left unfinished for a purpose, or else a new one. */
  async open(purpose: string): Promise<TakenDraft<Content>> {
    return await this.take(purpose) ?? this.begin(purpose)
  }

  /** Leaves something for whoever takes up that purpose next. */
  leave(purpose: string, content: Content): void {
    this.write(newKey(purpose), content)
  }

  read(key: string): Content | undefined {
    return this.find(key)?.data
  }

  /** Tells whether it will outlast the page. */
  write(key: string, content: Content): boolean {
    // Whoever writes it changes the content itself.
    this.unstored.set(key, JSON.parse(JSON.stringify({ updatedAt: new Date().toISOString(), data: content })))
    for (const [key, draft] of this.unstored) {
      if (storeOrTell(`${this.prefix}${key}`, draft))
        this.unstored.delete(key)
    }
    return !this.unstored.has(key)
  }

  delete(key: string): void {
    this.unstored.delete(key)
    removeStored(`${this.prefix}${key}`)
  }

  /** Gives the way to let go of it, or nothing while somebody else has it. A window that closes lets go of everything. */
  async claim(key: string): Promise<(() => void) | undefined> {
    if (this.taken.has(key))
      return undefined
    this.taken.add(key)
    await this.lettingGo
    const unlock = await lock(`${this.prefix}${key}`)
    if (!unlock) {
      this.taken.delete(key)
      return undefined
    }
    try {
      // After a reload the window prefers its own.
      sessionStorage.setItem(this.ownKeyFor(purposeOf(key)), key)
    }
    catch (error) {
      console.warn('This tab has no room for the name of a draft:', error)
    }
    return () => {
      this.lettingGo = unlock()
      this.taken.delete(key)
    }
  }

  private find(key: string): StoredDraft<Content> | undefined {
    return this.unstored.get(key) ?? readStored(`${this.prefix}${key}`) as StoredDraft<Content> | undefined
  }

  private ownKeyFor(purpose: string): string {
    return `${this.prefix}${purpose}`
  }

  /** All drafts for a purpose, whoever has them: this window's own before the newest. */
  keysFor(purpose: string): string[] {
    const keys = new Set([...this.unstored.keys(), ...storedKeys(this.prefix).map(key => key.slice(this.prefix.length))])
    const drafts = [...keys]
      .filter(key => purposeOf(key) === purpose)
      .map(key => [key, this.find(key)] as const)
      .filter(([, draft]) => draft?.data)
    const own = sessionStorage.getItem(this.ownKeyFor(purpose))
    const rank = ([key, draft]: typeof drafts[number]) => (key === own ? '1' : '0') + draft!.updatedAt
    return drafts.sort((a, b) => rank(a) < rank(b) ? 1 : -1).map(([key]) => key)
  }
}

/** Gives the way to open the lock, or nothing while another window has it. */
function lock(name: string): Promise<(() => Promise<unknown>) | undefined> {
  // Browsers have locks only where the connection is safe.
  if (!navigator.locks)
    return Promise.resolve(async () => {})
  return new Promise((resolve) => {
    const released: Promise<unknown> = navigator.locks.request(name, { ifAvailable: true }, lock => lock
      ? new Promise<void>(open => resolve(() => {
          open()
          return released
        }))
      : resolve(undefined))
    // Whatever the browser has against locks, people can write.
    released.catch(() => resolve(async () => {}))
  })
}
