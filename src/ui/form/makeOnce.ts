/*
 * Before each creation, looks for a thing that already matches the settings, and calls `create`
 * only when none is found.
 */
import { NewThing } from '@/core/drafts/Unanswered'
import { isSent } from './mergeValues'

/** Makes something new, however often people have to send it. */
export function makeOnce<Settings extends object, Thing extends { id: string }>(create: (settings: Settings) => Promise<Thing>, list: () => Promise<readonly Thing[]>) {
  const newThing = new NewThing(list)
  return async (settings: Settings): Promise<Thing> => {
    // Only the given settings count, and blanks around a text don't.
    const made = await newThing.find(thing => Object.entries(settings).every(([name, value]) => isSent(value, thing[name as keyof Thing])))
    return made ?? create(settings)
  }
}
