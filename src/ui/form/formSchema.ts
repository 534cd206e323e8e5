interface Field<T> {
  label?: string
  default?: T | null
  /** false marks the field as optional; nothing is enforced */
  required?: boolean
  description?: string
  /** no control, but its value travels with the others */
  hidden?: boolean
}

export interface Choice<T = unknown> {
  value: T
  label: string
}

export interface NumberField extends Field<number> {
  type: 'number'
  step?: number
}

export interface StringField extends Field<string> {
  type: 'string'
  multiline?: boolean
}

export interface BooleanField extends Field<boolean> {
  type: 'boolean'
}

export interface EnumField<T = any> extends Field<T> {
  type: 'enum'
  enum: readonly Choice<T>[]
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

/** The values that a form starts with. */
export function defaultValues<S extends FormSchema>(schema: S): FormValues<S> {
  return Object.fromEntries(Object.entries(schema).map(([name, field]) => [name, field.default ?? null])) as FormValues<S>
}
