import type { Answer, Context } from './endpoint'
import type { Form } from './parameters'
import type { Person } from './users/records'
import type { World } from './world'
import type { Endpoint } from '@/core/api/endpoints'
import type { EndpointDescription } from '@/core/api/endpoints/apps'
import { mayAsk } from './apps/rights'
import { useToken } from './apps/tokens'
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

/** Of an endpoint that can be asked in several ways, all parameters. */
export function describeEndpoint(name: string): EndpointDescription | null {
  if (!Object.hasOwn(endpoints, name))
    return null
  const forms: Record<string, Form<unknown>> = Object.assign({}, ...[endpoints[name as Endpoint].forms].flat())
  return { params: Object.entries(forms).map(([name, { type }]) => ({ name, type })) }
}

/** Who a credential belongs to; null for a visitor. An app's token isn't one. */
export function signedInPerson({ db }: World, credential: unknown): Person | null {
  if (credential == null)
    return null
  return requireActive(typeof credential === 'string' ? personOfCredential(db, credential) : undefined)
}

/** In whose name an endpoint is asked. An app speaks for its owner as far as its rights reach; elsewhere it is a visitor. */
export function whoAsks(world: World, credential: unknown, endpoint: string): Person | null {
  const token = typeof credential === 'string' ? useToken(world.db, credential) : undefined
  if (!token)
    return signedInPerson(world, credential)
  const owner = requireActive(world.db.people.get(token.userId))
  if (mayAsk(token.permission, endpoint))
    return owner
  return !Object.hasOwn(endpoints, endpoint) || endpoints[endpoint as Endpoint].isOpen ? null : fail('PERMISSION_DENIED')
}

function requireActive(person: Person | undefined): Person {
  if (!person)
    fail('WRONG_CREDENTIAL')
  return person.isSuspended ? fail('YOUR_ACCOUNT_SUSPENDED') : person
}

/** Answers one request. A refusal is thrown as an ApiError; anything else that is thrown is a mistake of the instance. */
export async function answer(context: Context, endpoint: string, params: Record<string, unknown>): Promise<unknown> {
  if (!Object.hasOwn(endpoints, endpoint))
    fail('NO_SUCH_ENDPOINT')
  // If this doesn't compile, the contract has an endpoint that no subject answers.
  return endpoints[endpoint as Endpoint].answer(params, context)
}
