import type { StyleValue } from 'vue'

interface Field<T> {
  label?: string
  default?: T | null
  /** false marks the field as optional; nothing is enforced */
  required?: boolean
  description?: string
  /** no control, but its value travels with the others */
  hidden?: boolean
  /** Gets the form's values, and is asked again whenever something that it reads changes. Without it the field is always there. */
  shown?: (values: Record<string, any>) => boolean
  disabled?: (values: Record<string, any>) => boolean
  /** What is wrong with a value, if anything: people read it below the field. */
  problem?: (value: any) => string | undefined
}

export interface Choice<T = unknown> {
  value: T
  label: string
  /** class name of the icon before the label, among radios */
  icon?: string
  /** how the label looks among radios */
  style?: StyleValue
}

/** Choices by what people read of each. */
export function choicesOf<Value extends string>(labels: Record<Value, string>): Choice<Value>[] {
  return Object.entries<string>(labels).map(([value, label]) => ({ value: value as Value, label }))
}

/** Choices among things that have a name. */
export function choicesAmong(records: readonly { id: string, name: string }[]): Choice<string>[] {
  return records.map(({ id, name }) => ({ value: id, label: name }))
}

/** What only fields have in which people type. */
interface TypedField {
  /** The field has a save button of its own, and its values belong to a form (`useForm`). */
  manualSave?: boolean
  placeholder?: string
  /** what browsers and password managers may fill in */
  autocomplete?: string
}

/** What stands within the box of a field, beside the text. */
interface BoxedField {
  /** class name of the icon before the text */
  icon?: string
  /** such as "MB", after the text */
  unit?: string
}

export interface NumberField extends Field<number>, TypedField, BoxedField {
  type: 'number'
  step?: number
  min?: number
  max?: number
}

export interface StringField extends Field<string>, TypedField, BoxedField {
  type: 'string'
  /** for a single line: what the browser knows about such texts */
  kind?: 'text' | 'color' | 'date' | 'email' | 'password' | 'url'
  /** for a single line: what people may want to write */
  suggestions?: readonly string[]
  multiline?: boolean
  /** false for names, which no dictionary knows */
  spellcheck?: boolean
  /** for several lines: with more room */
  tall?: boolean
  /** for several lines: in a monospace font, without spell check */
  code?: boolean
}

export interface BooleanField extends Field<boolean> {
  type: 'boolean'
}

export interface EnumField<T = any> extends Field<T> {
  type: 'enum'
  enum: readonly Choice<T>[]
  /** shown while the value is none of the choices */
  placeholder?: string
}

export interface RadioField<T = any> extends Field<T> {
  type: 'radio'
  options: readonly Choice<T>[]
}

export interface RangeField extends Field<number> {
  type: 'range'
  min: number
  max: number
  step?: number
  textConverter?: (value: number) => string
  /** The thumb glides from step to step. */
  easing?: boolean
}

export interface ButtonField extends Field<never> {
  type: 'button'
  content?: string
  action: (event: MouseEvent, values: Record<string, any>) => void
}

/** A value without a control of its own: it only travels with the others. */
export interface CarriedField<T = any> extends Field<T> {
  type: 'array' | 'object'
}

export type FormField
  = | NumberField
    | StringField
    | BooleanField
    | EnumField
    | RadioField
    | RangeField
    | ButtonField
    | CarriedField

/** The questions of a form by field name, in the order in which they are shown. */
export type FormSchema = Record<string, FormField>

type ValueOf<F extends FormField> = F extends { type: 'enum', enum: readonly Choice<infer T>[] } ? T | null
  : F extends { type: 'radio', options: readonly Choice<infer T>[] } ? T | null
    : F extends NumberField | RangeField ? number | null
      : F extends StringField ? string | null
        : F extends BooleanField ? boolean | null
          : F extends Field<infer T> ? T | null
            : never

export type FormValues<S extends FormSchema> = { [K in keyof S]: ValueOf<S[K]> }

/**
 * What `FormFields` reads and writes. The record knows where its values live and when they are saved; it may hold more
 * than the form shows.
 */
export type FieldValues<S extends FormSchema> = {
  [K in keyof S as S[K] extends ButtonField ? never : K]: ValueOf<S[K]> | undefined
}

/** Under this name a record of values has the form that saves those of its fields that have a save button of their own. */
export const fieldForm: unique symbol = Symbol('fieldForm')

export interface FieldForm {
  isUnsaved: (name: string) => boolean
  /** Tells whether it was taken. */
  save: (name: string) => Promise<boolean>
}

/** The values that a form starts with. */
export function defaultValues<S extends FormSchema>(schema: S): FormValues<S> {
  return Object.fromEntries(Object.entries(schema).map(([name, field]) => [name, field.default ?? null])) as FormValues<S>
}
