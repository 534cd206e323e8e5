import type { Conversion } from './conversions'
import type { FormField } from './formSchema'
import { shallowReactive, watch } from 'vue'
import { askYesNo } from '@/core/popups/dialogs'
import { Unanswered } from '@/core/Unanswered'
import { i18n } from '@/locales/i18n'
import { isSameValue } from './conversions'
import { isSaved, mergeValues } from './mergeValues'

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
  /** Kept over a reload: what has gone out since, and nobody has told whether it got there. */
  sent?: readonly unknown[]
}

/** Values by field, as they stood there when somebody pressed a save button. */
export type Press = Record<string, unknown>

/** What somebody changes of a record, field by field. All else is as it's saved now, wherever it was changed. */
export function useChanges(fields: Record<string, SavedField>, stored: () => object | undefined) {
  const changes = shallowReactive(new Map<string, Change>())
  /** whose turn hasn't come yet */
  let waiting: readonly Press[] = []
  const sent = new Unanswered<Press>()

  const storedIn = (name: string) => (stored() as Record<string, unknown> | undefined)?.[fields[name]!.read ?? name]

  function savedIn(name: string) {
    const { convert } = fields[name]!
    return convert && stored() ? convert.show(storedIn(name)) : storedIn(name)
  }

  /** A typed value as it's shown once it's saved. */
  function onceSaved(name: string, value: unknown) {
    const { convert } = fields[name]!
    return convert ? convert.show(convert.store(value)) : value
  }

  const valuesIn = (presses: readonly Press[], name: string) => presses.filter(press => name in press).map(press => press[name])

  /** What the server may have of a field without anybody else: what it was changed from, and what has gone out since. */
  const ownVersions = (name: string, from: unknown) => [from, ...valuesIn(sent.things, name).map(value => onceSaved(name, value))]

  const dropFrom = (presses: readonly Press[], name: string) => presses.forEach(press => delete press[name])

  /** It's one as long as the server may have something else, or get it. */
  function change(name: string, to: unknown, from = changes.has(name) ? changes.get(name)!.from : savedIn(name)) {
    if ([...ownVersions(name, from), ...valuesIn(waiting, name)].every(version => isSameValue(version, to))) {
      changes.delete(name)
      dropFrom([...sent.things, ...waiting], name)
    }
    else {
      changes.set(name, { from, to })
    }
  }

  // What is there has got there, and what others do from now on was made from it.
  watch(stored, () => changes.forEach(({ from, to }, name) => {
    const saved = savedIn(name)
    if (ownVersions(name, from).some(version => isSaved(version, saved)))
      change(name, to, saved)
  }), { flush: 'sync' })

  const values: Record<string, unknown> = Object.defineProperties({}, Object.fromEntries(Object.keys(fields).map(name => [name, {
    enumerable: true,
    get: () => changes.has(name) ? changes.get(name)!.to : savedIn(name),
    set: (to: unknown) => change(name, to),
  }])))

  /** Puts what is made of them in the place of a field's value and of all that waits. */
  function replace(name: string, valueFor: (value: unknown) => unknown) {
    waiting.filter(press => name in press).forEach(press => press[name] = valueFor(press[name]))
    // What has become of the others is known by now.
    dropFrom(sent.things, name)
    change(name, valueFor(values[name]), savedIn(name))
  }

  return {
    changes,
    values,
    savedIn,

    /** Holds on to what has changed of some fields, as it stands there now. */
    press(group: readonly string[]): Press {
      const press = Object.fromEntries(group.filter(name => changes.has(name)).map(name => [name, values[name]]))
      waiting = [...waiting, press]
      return press
    },

    /**
     * For when the server has just told what is saved: brings changes onto that. Where somebody else has changed the same,
     * people are asked whose they want.
     */
    async catchUp(names: readonly string[]): Promise<void> {
      const disputed: string[] = []
      for (const name of names.filter(name => changes.has(name))) {
        const own = ownVersions(name, changes.get(name)!.from)
        const merge = (value: unknown) => mergeValues(own, value, savedIn(name), Array.isArray(storedIn(name)))
        if ([values[name], ...valuesIn(waiting, name)].every(merge))
          replace(name, value => merge(value)!.value)
        else
          disputed.push(name)
      }
      if (!disputed.length)
        return
      const { canceled } = await askYesNo({ type: 'question', text: i18n.ts.draftIsOld, cancelableByBgClick: false })
      disputed.forEach(name => replace(name, value => canceled ? savedIn(name) : value))
    },

    /** The request gives `false` when nothing went out. */
    async send(press: Press, request: () => Promise<unknown>): Promise<unknown> {
      waiting = waiting.filter(other => other !== press)
      try {
        const answer = await sent.send(press, request)
        if (answer !== false) {
          for (const [name, value] of Object.entries(press).filter(([name]) => changes.has(name))) {
            const saved = onceSaved(name, value)
            const now = values[name]
            // What was typed since is for the next time.
            change(name, isSameValue(now, value) ? saved : now, saved)
          }
        }
        return answer
      }
      finally {
        changes.forEach(({ to }, name) => change(name, to))
      }
    },

    forget() {
      sent.things = []
      changes.clear()
    },

    /** Whether somebody else has saved a changed field since. */
    isOvertaken(name: string): boolean {
      const saved = savedIn(name)
      return changes.has(name) && !ownVersions(name, changes.get(name)!.from).some(version => isSaved(version, saved))
    },

    /** Shows again what is saved. */
    revert: (name: string) => void changes.delete(name),

    keptOf: (name: string): Change => ({ ...changes.get(name)!, sent: valuesIn(sent.things, name) }),
    resume(name: string, { from, to, sent: left = [] }: Change) {
      sent.things = [...sent.things, ...left.map(value => ({ [name]: value }))]
      changes.set(name, { from, to })
    },
  }
}
