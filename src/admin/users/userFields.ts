/*
 * Supplies the filters for lists of accounts and builds the choices for their order. Labels are
 * read from the texts once, when the module loads.
 */
import type { UserOrder } from '@/core/api/endpoints/moderation'
import type { Choice, FormSchema } from '@/ui/form/formSchema'
import { i18n } from '@/locales/i18n'
import { choicesOf } from '@/ui/form/formSchema'

const { ts } = i18n

/** Filters that each list of accounts has. */
export const userFields = {
  state: {
    type: 'enum',
    label: ts.state,
    enum: choicesOf<string>({ all: ts.all, available: ts.normal, admin: ts.administrator, moderator: ts.moderator, silenced: ts.silence, suspended: ts.suspend }),
  },
  username: { type: 'string', label: ts.username, icon: 'ph-at-bold', autocomplete: 'off', spellcheck: false },
  hostname: { type: 'string', label: ts.host, icon: 'ph-at-bold', autocomplete: 'off', spellcheck: false },
} satisfies FormSchema

/** Each measure in both directions. */
export function ordersBy(measures: Record<string, string>): Choice<UserOrder>[] {
  // The sign gives the direction, `-` for ascending and `+` for descending, so a measure `x`
  // yields `-x` and then `+x`. The casts accept any string: callers must pass measures that
  // `UserOrder` knows.
  return Object.entries(measures).flatMap(([measure, label]) => [
    { value: `-${measure}` as UserOrder, label: `${label} (${ts.ascendingOrder})` },
    { value: `+${measure}` as UserOrder, label: `${label} (${ts.descendingOrder})` },
  ])
}
