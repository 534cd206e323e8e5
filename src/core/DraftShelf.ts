import { $i } from './account/account'
import { readStored, writeStored } from './storage'

type Drafts<Content> = Record<string, { updatedAt: string, data: Content } | undefined>

/** A draft in the hands of whoever shows it. Nobody else gets it meanwhile, in no window. */
export interface TakenDraft<Content> {
  key: string
  /** none when it has just been begun */
  content?: Content
  letGo: () => void
}

// Older drafts bear the purpose alone.
const newKey = (purpose: string) => `${purpose}#${Math.random()}`
export const purposeOf = (key: string): string => key.split('#')[0]!

/**
 * What the account has begun to write and hasn't sent, kept on this device. There can be several drafts for one
 * purpose, from several windows.
 */
export class DraftShelf<Content extends object> {
  private readonly storedKey
  /** Those for which the device has no room last as long as the page. */
  private unstored: Drafts<Content> = {}
  private readonly taken = new Set<string>()
  private lettingGo: Promise<unknown> = Promise.resolve()

  constructor(kind: 'drafts' | 'pageDrafts', private readonly isEmpty: (content: Content) => boolean = () => false) {
    this.storedKey = `${kind}:${$i?.id}` as const
  }

  /** What was left unfinished for a purpose, if nobody else has it: this window's own before the newest, and an emptied one last. */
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

  /** Leaves something for whoever takes up that purpose next. */
  leave(purpose: string, content: Content): void {
    this.write(newKey(purpose), content)
  }

  read(key: string): Content | undefined {
    const drafts = this.readAll()
    return Object.hasOwn(drafts, key) ? drafts[key]?.data : undefined
  }

  /** Tells whether it will outlast the page. */
  write(key: string, content: Content): boolean {
    const draft = { updatedAt: new Date().toISOString(), data: content }
    const isStored = writeStored(this.storedKey, { ...this.readAll(), [key]: draft })
    // Whoever writes it changes the content itself.
    this.unstored = isStored ? {} : { ...this.unstored, [key]: JSON.parse(JSON.stringify(draft)) }
    return isStored
  }

  delete(key: string): void {
    delete this.unstored[key]
    const { [key]: deleted, ...others } = this.readAll()
    if (deleted)
      writeStored(this.storedKey, others)
  }

  /** An emptied draft isn't worth keeping while there is another for its purpose. */
  tidy(key: string): void {
    const content = this.read(key)
    if (content && this.isEmpty(content) && this.keysFor(purposeOf(key)).length > 1)
      this.delete(key)
  }

  /** Gives the way to let go of it, or nothing while somebody else has it. A window that closes lets go of everything. */
  async claim(key: string): Promise<(() => void) | undefined> {
    if (this.taken.has(key))
      return undefined
    this.taken.add(key)
    await this.lettingGo
    const unlock = await lock(`draft:${this.storedKey}:${key}`)
    if (!unlock) {
      this.taken.delete(key)
      return undefined
    }
    // It outlasts a reload.
    sessionStorage.setItem(this.ownKeyFor(purposeOf(key)), key)
    return () => {
      this.lettingGo = unlock()
      this.taken.delete(key)
    }
  }

  private readAll(): Drafts<Content> {
    const drafts = readStored(this.storedKey) as Drafts<Content> | undefined
    return { ...drafts && typeof drafts === 'object' ? drafts : {}, ...this.unstored }
  }

  private ownKeyFor(purpose: string): string {
    return `${this.storedKey}:${purpose}`
  }

  private keysFor(purpose: string): string[] {
    const drafts = Object.entries(this.readAll()).filter(([key, draft]) => draft?.data && purposeOf(key) === purpose)
    const own = sessionStorage.getItem(this.ownKeyFor(purpose))
    const rank = ([key, draft]: typeof drafts[number]) => (this.isEmpty(draft!.data) ? '0' : key === own ? '2' : '1') + draft!.updatedAt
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
