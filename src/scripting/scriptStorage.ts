import type { ScriptValue } from './language/values'
import { appLocalStorage } from '@/core/storage'
import { jsToVal, valToJs } from './language/plainData'
import { LumiScriptError } from './language/values'

/** What a Page keeps in all, in characters: anybody can write one, and people visit many. */
const mostOfPage = 64 * 1024
/** What scripts leave to the client, whose settings must find room. */
const keptFree = 256 * 1024
const probe = 'lumiscript:probe'
/** For so many characters nobody looks again whether there is room: a script may save a thousand times a second. */
const mostUnchecked = 128 * 1024
/** how many of them are left */
let unchecked = 0

/** What the scripts of one host keep on the device, under keys of their own. */
export class ScriptStorage {
  constructor(private readonly storageKey: string) {}

  load(key: string): ScriptValue {
    return jsToVal(JSON.parse(appLocalStorage.getItem(this.entry(key)) ?? 'null'))
  }

  save(key: string, value: ScriptValue): void {
    const entry = this.entry(key)
    // A function has no plain form.
    const text = JSON.stringify(valToJs(value)) ?? 'null'
    const earlier = appLocalStorage.getItem(entry)
    if (this.storageKey.startsWith('pages:') && this.sizeWithout(entry) + entry.length + text.length > mostOfPage)
      throw noRoom()
    const growth = text.length - (earlier === null ? -entry.length : earlier.length)
    try {
      appLocalStorage.setItem(entry, text)
      if (growth > unchecked)
        this.checkRoom()
      else
        unchecked = Math.min(unchecked - growth, mostUnchecked)
    }
    catch {
      appLocalStorage.removeItem(entry)
      if (earlier !== null)
        appLocalStorage.setItem(entry, earlier)
      throw noRoom()
    }
  }

  private checkRoom(): void {
    try {
      appLocalStorage.setItem(probe, ' '.repeat(keptFree + mostUnchecked))
      unchecked = mostUnchecked
    }
    finally {
      appLocalStorage.removeItem(probe)
    }
  }

  private entry(key: string): `lumiscript:${string}` {
    return `lumiscript:${this.storageKey}:${key}`
  }

  private sizeWithout(entry: string): number {
    return Object.entries(localStorage)
      .filter(([key]) => key.startsWith(this.entry('')) && key !== entry)
      .reduce((size, [key, text]) => size + key.length + text.length, 0)
  }
}

function noRoom(): LumiScriptError {
  return new LumiScriptError('There is no room to save this.')
}
