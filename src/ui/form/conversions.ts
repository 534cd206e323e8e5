/** How a value is shown in a form, when that's not how it is stored. */
export interface Conversion<Stored, Shown> {
  show: (stored: Stored) => Shown
  store: (shown: Shown) => Stored
}

/** Whether two fields show the same. An emptied one is like one that never held anything. */
export function isSameValue(one: unknown, other: unknown): boolean {
  const [text, otherText] = [one, other].map(value => JSON.stringify(Number.isNaN(value) ? '' : value ?? ''))
  return text === otherText
}

/** A switch that is on while the stored value is off. */
export const inverted: Conversion<boolean, boolean> = {
  show: value => !value,
  store: value => !value,
}

/** A list that is edited as text, one entry a line. */
export const lines: Conversion<readonly string[] | null | undefined, string> = {
  show: list => (list ?? []).join('\n'),
  store: text => text.split('\n'),
}

/** A text that is stored as null when it's empty. */
export const emptyAsNull: Conversion<string | null | undefined, string> = {
  show: text => text ?? '',
  store: text => text || null,
}

/** What is shown while nothing is stored. */
export function orElse(byDefault: string): Conversion<string | null, string> {
  return {
    show: text => text ?? byDefault,
    store: text => text,
  }
}

/** What is typed into a number field may have a fraction, or be no number at all. */
export const wholeNumber: Conversion<number | null, number | null> = {
  show: value => value,
  store: value => value === null || Number.isNaN(value) ? null : Math.trunc(value),
}
