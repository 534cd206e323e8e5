import type { Person } from './database'
import type { Context, Handlers } from './handlers'
import type { UploadedFile } from './http/requests'
import type { World } from './world'
import type { Endpoint, Endpoints } from '@/core/api/endpoints'
import { account } from './account/endpoints'
import { charts } from './charts/endpoints'
import { clips } from './clips/endpoints'
import { collections } from './collections/endpoints'
import { storeUpload } from './drive/drive'
import { drive } from './drive/endpoints'
import { ApiError, fail, refusal } from './errors'
import { following } from './following/endpoints'
import { gifs } from './gifs/endpoints'
import { openToVisitors } from './handlers'
import { hashtags } from './hashtags/endpoints'
import { joining } from './joining/endpoints'
import { messaging } from './messaging/endpoints'
import { instance } from './meta/endpoints'
import { moderation } from './moderation/endpoints'
import { notes } from './notes/endpoints'
import { notifications } from './notifications/endpoints'
import { checkParameters } from './parameters'
import { reactions } from './reactions/endpoints'
import { registry } from './registry/endpoints'
import { signals } from './signals/endpoints'
import { timelines } from './timelines/endpoints'
import { users } from './users/endpoints'
import { personOfCredential } from './users/people'

const handlers: Handlers<Endpoints> = {
  ...account,
  ...charts,
  ...clips,
  ...collections,
  ...drive,
  ...following,
  ...gifs,
  ...hashtags,
  ...instance,
  ...joining,
  ...messaging,
  ...moderation,
  ...notes,
  ...notifications,
  ...reactions,
  ...registry,
  ...signals,
  ...timelines,
  ...users,
}

export const endpointNames = () => Object.keys(handlers).sort()

export function isEndpoint(name: string): name is Endpoint {
  return Object.hasOwn(handlers, name)
}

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

/** Answers one request, or throws an ApiError. */
export async function answer(world: World, endpoint: string, params: Record<string, unknown>, me: Person | null): Promise<unknown> {
  if (endpoint === 'drive/files/create')
    return upload(world, me, params)
  if (!isEndpoint(endpoint))
    fail('NO_SUCH_ENDPOINT')
  if (!me && !(openToVisitors as readonly string[]).includes(endpoint))
    fail('SIGN_IN_REQUIRED')
  if (endpoint.startsWith('admin/') && !me?.isAdmin && !me?.isModerator)
    fail('ACCESS_DENIED')
  checkParameters(params)
  // The types of one handler say nothing to another: what they promise has just been checked.
  const handle = handlers[endpoint] as (params: unknown, context: Context) => unknown
  try {
    return await handle(params, { ...world, me })
  }
  catch (error) {
    if (error instanceof ApiError)
      throw error
    // A parameter that a handler needs and didn't get shows as a TypeError.
    if (error instanceof TypeError)
      throw refusal('INVALID_PARAM')
    throw error
  }
}

/** The one request that isn't JSON: a form with a file. */
function upload(world: World, me: Person | null, params: Record<string, unknown>) {
  const { file, name, folderId } = params as { file?: UploadedFile, name?: string, folderId?: string }
  if (!me)
    fail('SIGN_IN_REQUIRED')
  if (!(file?.content instanceof Uint8Array))
    fail('INVALID_PARAM', { param: 'file' })
  return storeUpload(world, me, { ...file, name: name || file.name, folderId })
}
