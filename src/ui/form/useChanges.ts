import type { Conversion } from './conversions'
import type { FormField } from './formSchema'
import { shallowReactive, watch } from 'vue'
import { askYesNo } from '@/core/popups/dialogs'
import { i18n } from '@/locales/i18n'
import { isSameValue } from './conversions'
import { mergeValues } from './mergeValues'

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
  /** A text stays as it was typed once it's saved, whatever form it's saved in. */
  staysTyped?: boolean
}

/** What somebody has changed of a field. */
export interface Change { from: unknown, to: unknown }

/** What somebody changes of a record, field by field. All else is as it's saved now, wherever it was changed. */
export function useChanges(fields: Record<string, SavedField>, stored: () => object | undefined) {
  const changes = shallowReactive(new Map<string, Change>())
  /** what was taken, until the record shows something else than before */
  const taken = shallowReactive(new Map<string, { value: unknown, saved: unknown }>())

  const storedIn = (name: string) => (stored() as Record<string, unknown> | undefined)?.[fields[name]!.read ?? name]

  function savedIn(name: string) {
    const { convert } = fields[name]!
    return convert && stored() ? convert.show(storedIn(name)) : storedIn(name)
  }

  watch(stored, () => taken.forEach(({ saved }, name) => isSameValue(saved, savedIn(name)) || taken.delete(name)), { flush: 'sync' })

  /** what the field shows while nobody changes it */
  const unchanged = (name: string) => taken.has(name) ? taken.get(name)!.value : savedIn(name)

  function change(name: string, to: unknown, from = savedIn(name)) {
    if (isSameValue(to, unchanged(name)))
      changes.delete(name)
    else
      changes.set(name, { from, to })
  }

  const values: Record<string, unknown> = Object.defineProperties({}, Object.fromEntries(Object.keys(fields).map(name => [name, {
    enumerable: true,
    get: () => changes.has(name) ? changes.get(name)!.to : unchanged(name),
    set: (to: unknown) => change(name, to, changes.get(name)?.from),
  }])))

  return {
    changes,
    values,
    savedIn,

    /** Brings the changes onto what is saved by now. Where somebody else has changed the same, people are asked whose they want. */
    async catchUp(group: readonly string[]): Promise<void> {
      const disputed: string[] = []
      for (const name of group.filter(name => changes.has(name))) {
        const { from, to } = changes.get(name)!
        const merged = mergeValues(from, to, savedIn(name), Array.isArray(storedIn(name)))
        if (merged)
          change(name, merged.value)
        else
          disputed.push(name)
      }
      if (!disputed.length)
        return
      const { canceled } = await askYesNo({ type: 'question', text: i18n.ts.draftIsOld, cancelableByBgClick: false })
      disputed.forEach(name => change(name, canceled ? savedIn(name) : values[name]))
    },

    /** A value was saved. What was typed since is for the next time. */
    settle(name: string, value: unknown, stored: unknown, before: unknown): void {
      const now = values[name]
      const { staysTyped, convert } = fields[name]!
      if (staysTyped || isSameValue(savedIn(name), before))
        taken.set(name, { value: staysTyped || !convert ? value : convert.show(stored), saved: savedIn(name) })
      change(name, Object.is(now, value) ? unchanged(name) : now)
    },

    /** For another record of its kind. */
    begin: (): void => taken.clear(),
  }
}
