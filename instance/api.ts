import type { Person } from './database'
import type { Context, Handlers } from './handlers'
import type { UploadedFile } from './requests'
import type { World } from './world'
import type { Endpoint, Endpoints } from '@/core/api/endpoints'
import { storeUpload } from './drive'
import { account } from './endpoints/account'
import { charts } from './endpoints/charts'
import { clips } from './endpoints/clips'
import { collections } from './endpoints/collections'
import { drive } from './endpoints/drive'
import { following } from './endpoints/following'
import { gifs } from './endpoints/gifs'
import { hashtags } from './endpoints/hashtags'
import { instance } from './endpoints/instance'
import { joining } from './endpoints/joining'
import { messaging } from './endpoints/messaging'
import { moderation } from './endpoints/moderation'
import { notes } from './endpoints/notes'
import { notifications } from './endpoints/notifications'
import { reactions } from './endpoints/reactions'
import { registry } from './endpoints/registry'
import { signals } from './endpoints/signals'
import { timelines } from './endpoints/timelines'
import { users } from './endpoints/users'
import { ApiError, fail, refusal } from './errors'
import { openToVisitors } from './handlers'
import { checkParameters } from './parameters'
import { personOfCredential } from './people'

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
