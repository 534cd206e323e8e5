import type { AccountEndpoints } from './endpoints/account'
import type { InstanceEndpoints } from './endpoints/instance'
import type { ReactionEndpoints } from './endpoints/reactions'
import type { RegistryEndpoints } from './endpoints/registry'
import type { UserEndpoints } from './endpoints/users'
import type { UserDetailed } from './records/user'

/** Everything the client asks of the server, endpoint by endpoint. The local instance implements the same types. */
export interface Endpoints extends
  AccountEndpoints,
  InstanceEndpoints,
  ReactionEndpoints,
  RegistryEndpoints,
  UserEndpoints {}

export type Endpoint = keyof Endpoints
export type Params<E extends Endpoint> = Endpoints[E]['params']

/** `users/show` is the one endpoint whose answer depends on what it is asked: a person, or a list of them. */
export type Result<E extends Endpoint, P = Params<E>> = E extends 'users/show'
  ? P extends { userIds: string[] } ? UserDetailed[] : UserDetailed
  : Endpoints[E]['result']
