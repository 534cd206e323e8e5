import type { Conversion } from './conversions'
import type { FormField } from './formSchema'
import { shallowReactive, watch } from 'vue'
import { Unanswered } from '@/core/drafts/Unanswered'
import { askYesNo } from '@/core/popups/dialogs'
import { i18n } from '@/locales/i18n'
import { isSameValue } from './conversions'
import { isSent, mergeValues } from './mergeValues'

/** How a field of a form stands in the saved record. By itself it has the same name there, and the same value. */
export interface SavedField {
  read?: string
  /** when it's saved by another name than it's read */
  write?: string
  convert?: Conversion<any, any>
  type?: FormField['type']
  /** A `password` isn't kept on this device. */
  kind?: string
  /** What is wrong with a value, if anything: then it isn't saved. */
  problem?: (value: any) => string | undefined
  label?: string
}

/** What somebody has changed of a field. */
export interface Change {
  /** the saved value that it was made from */
  from: unknown
  to: unknown
  /** what has gone out of it since */
  sent: Unanswered<unknown>
}

/** Values by field, as they stood there when somebody pressed a save button. */
export type Press = Record<string, unknown>

/** What somebody changes of a record, field by field. All else is as it's saved now, wherever it was changed. */
export function useChanges(fields: Record<string, SavedField>, stored: () => object | undefined) {
  const changes = shallowReactive(new Map<string, Change>())
  /** whose turn hasn't come yet */
  let waiting: readonly Press[] = []
  const waitingWith = (name: string) => waiting.filter(press => name in press)

  const storedIn = (name: string, record = stored()) => (record as Record<string, unknown> | undefined)?.[fields[name]!.read ?? name]

  /** What a field shows of a record, usually of the one that is saved. */
  function savedIn(name: string, record = stored()) {
    const { convert } = fields[name]!
    const value = storedIn(name, record)
    return convert && record ? convert.show(value) : value
  }

  /** What the server may have of it without anybody else. */
  const ownVersions = ({ from, sent }: Change) => [from, ...sent.things]

  /** Shows again what is saved. What waits of it doesn't go out either. */
  function drop(name: string) {
    changes.delete(name)
    waiting.forEach(press => delete press[name])
  }

  /** It's a change as long as the server may have something else, or get it. */
  function set(name: string, change: Change) {
    if ([...ownVersions(change), ...waitingWith(name).map(press => press[name])].every(version => isSameValue(version, change.to)))
      drop(name)
    else
      changes.set(name, change)
  }

  const values: Record<string, unknown> = Object.defineProperties({}, Object.fromEntries(Object.keys(fields).map(name => [name, {
    enumerable: true,
    get: () => changes.has(name) ? changes.get(name)!.to : savedIn(name),
    set: (to: unknown) => set(name, { from: savedIn(name), sent: new Unanswered(), ...changes.get(name), to }),
  }])))

  /** Whether somebody else has saved a field since it was changed. */
  function isOvertaken(name: string): boolean {
    const saved = savedIn(name)
    return changes.has(name) && !ownVersions(changes.get(name)!).some(version => isSent(version, saved))
  }

  // What is there has got there, and what others do from now on was made from it.
  watch(stored, () => changes.forEach((change, name) => isOvertaken(name) || set(name, { ...change, from: savedIn(name) })), { flush: 'sync' })

  /** Makes something else of a change, and of all that waits, now that the server has told what is saved. */
  function rebase(name: string, valueFor: (value: unknown) => unknown) {
    waitingWith(name).forEach(press => press[name] = valueFor(press[name]))
    set(name, { from: savedIn(name), to: valueFor(values[name]), sent: new Unanswered() })
  }

  return {
    changes,
    values,
    savedIn,
    drop,

    /** Holds on to what has changed of some fields, as it stands there now. */
    press(group: readonly string[]): Press {
      const press = Object.fromEntries(group.filter(name => changes.has(name)).map(name => [name, values[name]]))
      waiting = [...waiting, press]
      return press
    },

    /** Where somebody else has changed the same, people are asked whose they want. */
    async catchUp(names: readonly string[]): Promise<void> {
      const disputed: string[] = []
      for (const name of names.filter(name => changes.has(name))) {
        const own = ownVersions(changes.get(name)!)
        const merge = (value: unknown) => mergeValues(own, value, savedIn(name), Array.isArray(storedIn(name)))
        if ([values, ...waitingWith(name)].every(press => merge(press[name])))
          rebase(name, value => merge(value)!.value)
        else
          disputed.push(name)
      }
      if (!disputed.length)
        return
      const { canceled } = await askYesNo({ type: 'question', text: i18n.ts.draftIsOld, cancelableByBgClick: false })
      disputed.forEach(name => rebase(name, value => canceled ? savedIn(name) : value))
    },

    /** Tells whether the request took what was pressed. It gives `false` when nothing went out. */
    async send(press: Press, request: () => Promise<unknown>): Promise<boolean> {
      waiting = waiting.filter(other => other !== press)
      const sent = Object.entries(press).map(([name, value]) => {
        const { convert } = fields[name]!
        return { name, value, saved: convert ? convert.show(convert.store(value)) : value }
      })
      // On this device it's saved at once: by then each change has to know what went out of it.
      const answer = Promise.resolve().then(request)
      await Promise.allSettled(sent.map(({ name, saved }) => changes.get(name)!.sent.send(saved, () => answer)))
      const isTaken = await answer.then(answer => answer !== false, () => false)
      // A preference is saved while it's on its way: a refusal gives back what people have typed.
      for (const { name, value, saved } of sent.filter(({ name }) => changes.has(name) || !isTaken)) {
        const change = changes.get(name) ?? { from: savedIn(name), to: value, sent: new Unanswered() }
        // What was typed since is for the next time.
        set(name, isTaken ? { ...change, from: saved, to: isSameValue(change.to, value) ? saved : change.to } : change)
      }
      return isTaken
    },
  }
}
