import type { Answer, Context } from './endpoint'
import type { Person } from './users/records'
import type { World } from './world'
import type { Endpoint } from '@/core/api/endpoints'
import { fail } from './errors'
import { merged } from './merged'
import * as subjects from './subjects'
import { personOfCredential } from './users/people'

type Subjects = typeof subjects
type Answered = { [S in keyof Subjects]: Subjects[S] extends { endpoints: infer E } ? keyof E : never }[keyof Subjects]

const endpoints = merged<Answer<any, unknown>>(
  Object.values(subjects).map(subject => 'endpoints' in subject ? subject.endpoints : {}),
) as Record<Answered, Answer<any, unknown>>

export const endpointNames = () => Object.keys(endpoints).sort()

/** Who a credential belongs to; null for a visitor. */
export function signedInPerson({ db }: World, credential: unknown): Person | null {
  if (credential == null)
    return null
  const me = typeof credential === 'string' ? personOfCredential(db, credential) : undefined
  if (!me)
    fail('WRONG_CREDENTIAL')
  if (me.isSuspended)
    fail('YOUR_ACCOUNT_SUSPENDED')
  return me
}

/** Answers one request. A refusal is thrown as an ApiError; anything else that is thrown is a mistake of the instance. */
export async function answer(context: Context, endpoint: string, params: Record<string, unknown>): Promise<unknown> {
  if (!Object.hasOwn(endpoints, endpoint))
    fail('NO_SUCH_ENDPOINT')
  // If this doesn't compile, the contract has an endpoint that no subject answers.
  return endpoints[endpoint as Endpoint].answer(params, context)
}
