import type { Forms } from './parameters'
import type { Person } from './users/records'
import type { World } from './world'
import { fail } from './errors'
import { readParameters } from './parameters'

export interface Context<Me = Person | null> extends World {
  /** who asks */
  me: Me
  /** where the request comes from */
  ip: string
}

/** The instance's side of an endpoint of the contract. An answer of nothing is sent as 204. */
export interface Answer<P, R> {
  /** whether visitors may ask */
  isOpen: boolean
  forms: Forms<P> | Forms<P>[]
  answer: (given: Record<string, unknown>, context: Context) => R | Promise<R>
}

/** `endpoints: Answers<ClipEndpoints>` holds one for each endpoint of that part of the contract. */
export type Answers<E extends { [K in keyof E]: { params: unknown, result: unknown } }> = {
  [K in keyof E]: Answer<E[K]['params'], E[K]['result']>
}

// Who may ask. Each gives the handler the one who asks, or refuses.
// What an app may ask in somebody's name stands in `apps/rights.ts`.
export const visitor = askedBy(me => me, true)
export const member = askedBy(me => me ?? fail('SIGN_IN_REQUIRED'))
export const moderator = askedBy(me => allowed(me, me?.isModerator || me?.isAdmin))
export const administrator = askedBy(me => allowed(me, me?.isAdmin))

function allowed(me: Person | null, isAllowed: boolean | undefined): Person {
  return me ? isAllowed ? me : fail('ACCESS_DENIED') : fail('SIGN_IN_REQUIRED')
}

/** `P` and `R` come from the contract alone: forms and handlers that don't fit it don't compile. */
function askedBy<Me>(admit: (me: Person | null) => Me, isOpen = false) {
  return <P, R>(
    forms: NoInfer<Forms<P> | Forms<P>[]>,
    handle: (params: NoInfer<P>, context: Context<Me>) => NoInfer<R> | Promise<NoInfer<R>>,
  ): Answer<P, R> => ({
    isOpen,
    forms,
    answer(given, context) {
      const me = admit(context.me)
      return handle(readParameters<P>(forms, given), { ...context, me })
    },
  })
}
