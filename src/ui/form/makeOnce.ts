import { NewThing } from '@/core/Unanswered'
import { isSaved } from './mergeValues'

/** Makes something new, however often people have to send it. */
export function makeOnce<Settings extends object, Thing extends { id: string }>(create: (settings: Settings) => Promise<Thing>, list: () => Promise<readonly Thing[]>) {
  const made = new NewThing(list)
  return async (settings: Settings): Promise<Thing> =>
    await made.find(thing => Object.entries(settings).every(([name, value]) => isSaved(value, (thing as Record<string, unknown>)[name]))) ?? create(settings)
}
