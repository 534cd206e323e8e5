/** Every refusal that the instance knows: HTTP status, message and id. Clients tell them apart by the id. */
const refusals = {
  NO_SUCH_ENDPOINT: [404, 'There is no such endpoint.', '0b1ab0f4-6ed5-4a5a-9bd2-1d2c6c0b7a11'],
  INVALID_PARAM: [400, 'A parameter is missing or wrong.', '3ed1a4b2-6a25-4c44-8a9c-2f8f2f5b9d51'],
  TOO_LARGE: [413, 'That is too large.', '5b7c1b60-7b1d-4f2f-a0f6-0a3c1f4f6a53'],
  SERVER_ERROR: [500, 'The server failed. Please try again later.', '8d0d8a52-1c0b-4f35-9b0e-91a2f3a2f3c7'],
  SIGN_IN_REQUIRED: [401, 'Please sign in first.', '1f3cbfb9-2a55-4d0b-8b8e-56c2a7a5a1de'],
  WRONG_CREDENTIAL: [401, 'This sign-in is no longer valid. Please sign in again.', '9c4c5f0e-52c9-46f8-9c5e-6a4de2d3b6f2'],
  ACCESS_DENIED: [403, 'You are not allowed to do this.', '6f7a2c63-0d54-47a7-8d9f-e2b6a9c8f1d4'],

  NO_SUCH_USER: [404, 'There is no such user.', '6cc579cc-885d-43d8-95c2-b8c7fc963280'],
  WRONG_PASSWORD: [403, 'The password is wrong.', '932c904e-9460-45b7-9ce6-7ed33be7eb2c'],
  SUSPENDED: [403, 'This account is suspended.', 'e03a5f46-d309-4865-9b69-56282d94e1eb'],
  YOUR_ACCOUNT_SUSPENDED: [403, 'Your account has been suspended.', 'a8c724b3-6e9c-4b46-b1a8-bc3ed6258370'],
  TOO_MANY_TRIES: [429, 'Too many failed tries. Please wait a few minutes.', '22d05606-fbcf-421a-a2db-b32610dcfd1b'],
  WRONG_CODE: [403, 'The one-time code is wrong.', '4f1c2b77-5a0e-4c55-8a4c-3bd0b0c8a4f9'],
  WRONG_SECURITY_KEY: [403, 'The security key could not be verified.', '7a9d3e18-8f61-4b8c-9a53-b1f0e5c6d7a2'],
  NO_SUCH_KEY: [400, 'There is no such key.', 'd1f6b3a8-5e92-4c07-a4d8-6b0e3f7c9a25'],
  NO_SUCH_SECURITY_KEY: [404, 'There is no such security key.', '90d4b8a6-3c5e-4f17-8b2d-e7a1f9c6d035'],
  USERNAME_TAKEN: [400, 'This username is taken.', '2d7e6a94-91c3-4e0d-b5a7-0c8f9b1e3d46'],
  // Clients tell these three by words.
  WRONG_PASSWORD_FOR_ALT: [403, 'The password is wrong.', 'INCORRECT_PASSWORD'],
  TOO_MANY_ALTS: [403, 'You have as many second accounts as are allowed.', 'UNAVAILABLE'],
  ALT_USERNAME_TAKEN: [400, 'This username is taken.', 'USERNAME_TAKEN'],
  INVALID_USERNAME: [400, 'A username has 1 to 20 letters, digits or underscores.', 'c3f0a1d8-4b26-4b7e-8e95-7f2a6d5c9b10'],
  CAPTCHA_REQUIRED: [400, 'Please solve the captcha.', 'e8b5d7c2-03fa-4e69-a1d4-5c9e7b2f6a38'],
  INVITATION_REQUIRED: [400, 'Please enter a valid invitation code.', '58a1c7e3-d9b4-4f02-86e7-1d3b5f9a2c64'],
  INVALID_CODE: [400, 'This link is not valid, or has been used already.', 'b4e2f9a6-7c15-4d83-9a0b-6e8d1c3f5b72'],
  INVALID_EMAIL: [400, 'Please enter a valid e-mail address.', 'd1c9e5b7-2f84-4a36-b0d7-8a6c4e2f1953'],

  NO_SUCH_NOTE: [404, 'There is no such note.', '41b6d0e9-c7a3-4f58-92e1-0b5d8f7c3a26'],
  EMPTY_NOTE: [400, 'There is nothing to post.', '93f5a8c1-6e2d-4b07-a4c9-7d1e3b5f8062'],
  NOTE_TOO_LONG: [400, 'The text is too long.', 'a7d2e4f8-1b95-4c6a-8f30-5e9c7b3d1a48'],
  TOO_MANY_FILES: [400, 'A note holds 16 files at most.', '0e8c6b4a-f3d1-4957-b2a6-9c7f5e1d3b80'],
  TOO_FEW_CHOICES: [400, 'A poll needs at least two choices.', '6b9f1d3e-a5c7-4280-9e4b-d8f2a6c0e715'],
  POLL_IN_THE_PAST: [400, 'The poll would have ended already.', '25c7e9a1-b3d5-4f68-8071-e4a9c6f2b8d3'],
  NO_SUCH_MESSAGE: [404, 'There is no such message.', '54b5b326-7925-42cf-8019-130fda8b56af'],
  NO_SUCH_LIST: [404, 'There is no such list.', '7bc05c21-1d7a-41ae-88f1-66820f4dc686'],
  NO_SUCH_GROUP: [404, 'There is no such group.', 'ea04751e-9b7e-487b-a509-330fb6bd6b9b'],
  NO_SUCH_FILE: [404, 'There is no such file.', 'f6a4c2e0-8b7d-4195-a3f9-1c5e7d9b0248'],
  INAPPROPRIATE_FILE: [400, 'This file is not allowed here.', 'bec5bd69-fba3-43c9-b4fb-2894b66ad5d2'],
  NO_FREE_SPACE: [400, 'There is no space left in your drive.', 'd08dbc37-a6a9-463a-8c47-96c32ab5f064'],
  NO_SUCH_INSTANCE: [404, 'There is no such instance.', '39a0c6e2-8d1f-4b57-a3c9-e5f7d1b80a46'],
  NO_SUCH_FOLDER: [404, 'There is no such folder.', '72d0b8f6-e4c1-4a39-957b-3f1c5d9e8a06'],
  FOLDER_NOT_EMPTY: [400, 'The folder is not empty.', 'b0fc8a17-963c-405d-bfbc-859a487295e1'],
  RECURSIVE_NESTING: [400, 'detected-circular-definition', 'c8e6a4f2-d0b7-4195-83ea-6b9d7f5c1024'],
  NO_SUCH_DECORATION: [404, 'There is no such decoration.', '4a1c7e92-5b3d-4f86-90ac-e2d8b6f41c37'],
  TOO_MANY_DECORATIONS: [400, 'You can wear no more decorations.', 'b8e5d2a7-0f64-4c19-8d3b-71a9c6e0f254'],
  ALREADY_CLIPPED: [400, 'The note is in this clip already.', '734806c4-542c-463a-9311-15c512803965'],
  CANNOT_REPLY: [403, 'You cannot reply to this note.', '7e5d3c1b-9a8f-4046-b2c7-f0e6d4a8c951'],
  CANNOT_RENOTE: [403, 'This note cannot be echoed.', '3a9b7d5f-1e0c-4682-94a6-c8f4b2d0e713'],
  ALREADY_REACTED: [400, 'You have already reacted like this.', 'c0e8a6f4-d2b7-4593-8e1c-a5f9d7b3c062'],
  NOT_REACTED: [400, 'You have not reacted to this note.', '8f6d4b2e-0c9a-4157-a3e5-b7d1f9c5e804'],
  NO_SUCH_REACTION: [400, 'There is no such emoji.', 'e2a0c8d6-f4b1-4739-95e7-3c1d5f9b7a80'],
  NO_POLL: [400, 'This note has no poll.', '1d9f7b5c-3e0a-4864-b2c8-d6f4a0e8c715'],
  POLL_ENDED: [400, 'This poll has ended.', 'b5c3a1e9-7f8d-4026-94ea-6c2f0d8b4e13'],
  NO_SUCH_CHOICE: [400, 'The poll has no such choice.', '49e7c5a3-b1f9-4d80-8e26-0f4d2c6a8b57'],
  ALREADY_VOTED: [400, 'You have already voted.', 'd7b5f3e1-c9a8-4642-a0e7-5b1d3f9c7a26'],
  NAME_MISSING: [400, 'Please enter a name.', 'c6f1e3a9-58d2-4b7e-9a04-2e7d1b5c8f36'],
  PICTURE_MISSING: [400, 'Please attach a picture.', 'd4a7c2f8-1e63-4b95-a0d8-5f9e3b7c6124'],
  NO_SUCH_PAGE: [404, 'There is no such Page.', '222120c0-3ead-4528-811b-b96f233388d7'],
  NAME_ALREADY_EXISTS: [400, 'You have a Page of this name already.', '4650348e-301c-499a-83c9-6aa988c66bc1'],
  INVALID_PAGE_NAME: [400, 'Please enter a name.', '3d81ceae-475f-4600-b2a8-2bc116157532'],
  CHANNEL_ARCHIVED: [403, 'This channel is archived.', '7b2d9c4e-a1f6-4830-b5e7-d4c8f0a36912'],
  BANNED_FROM_CHANNEL: [403, 'You are banned from this channel.', '2e8a5d7c-f3b1-4c69-80d4-96b7e1f5a3c0'],
  NO_SUCH_CLIP: [404, 'There is no such clip.', 'fab55712-dd7d-4ddf-bd6d-3a82cd3d4638'],
  NO_SUCH_POST: [404, 'There is no such gallery post.', 'f3ef949e-cbd5-4052-8d38-f7c389258c69'],
  NO_SUCH_ANTENNA: [404, 'There is no such antenna.', '10014d60-ffff-419f-a2bf-36cfa9b09a77'],
  NO_SUCH_STORY: [404, 'There is no such story.', '7d59ce48-5c9d-43a5-bdaa-4daf8611374e'],
  NO_SUCH_ANNOUNCEMENT: [404, 'There is no such announcement.', '5cadc45b-576e-4284-a59a-3b2e2aa876bd'],
  NO_SUCH_AD: [404, 'There is no such ad.', '6aa5e684-14bc-47fa-a6cf-202ffad55b6b'],
  NO_SUCH_RELAY: [404, 'There is no such relay.', '55527793-cba7-4960-afe6-8d609f108b0a'],
  NO_SUCH_MODERATOR: [404, 'There is no such moderator.', 'd66f5c6c-cee8-42e2-b5f6-80369d0b2725'],
  NO_SUCH_APP: [404, 'There is no such app.', 'dce83913-2dc6-4093-8a7b-71dbb11718a3'],
  NO_SUCH_REQUEST: [404, 'This request is not valid, or has been answered already.', 'bd72c97d-eba7-4adb-a467-f171b8847250'],
  NO_SUCH_TOKEN: [404, 'There is no such token.', '5e1f0c8a-92b7-4d36-a1e4-6c3f7d9b2058'],
  WRONG_REDIRECT: [400, 'The app has not registered this address to return to.', '7c4b9e21-d5f8-4a03-96be-0f1a8c6d3e75'],
  PERMISSION_DENIED: [403, 'This app has no right to do that.', '1370e5b7-d4eb-4566-bb1d-7748ee6a1838'],
  NO_SUCH_WEBHOOK: [404, 'There is no such webhook.', '3c8e5a17-d4f2-4b96-87a0-1e6d9b3f5c28'],
  ALREADY_DONE: [400, 'That has been done already.', '5f3d1b9e-7c8a-4206-b4e9-a2c6d0f8e413'],
  NOT_DONE_YET: [400, 'There is nothing to take back.', 'a1e9c7d5-b3f0-4846-92ec-7f5d3b1a9c08'],
} as const satisfies Record<string, readonly [status: number, message: string, id: string]>

/**
 * The union of the table's keys, so a new row is at once a code that `fail` accepts, and a
 * misspelt code doesn't compile. This works because the table is checked with `satisfies`:
 * annotated as a Record with string keys, it would make this type plain `string`.
 */
export type Refusal = keyof typeof refusals

/** What the server answers instead of a result. */
export class ApiError extends Error {
  /**
   * The status is kept apart from the body because it belongs to the HTTP response, while the body
   * is what a client reads. Passing the message on to Error makes it show up in logs and stack
   * traces as well.
   */
  constructor(readonly status: number, readonly body: { message: string, code: string, id: string, info?: unknown }) {
    super(body.message)
  }
}

/**
 * The return type `never` lets a refusal stand where a value is expected. In `db.files.get(fileId)
 * ?? fail('NO_SUCH_FILE')` the result is typed as a file without undefined, and code after an `if`
 * that ends in `fail` counts as reached only when the condition was false. A wider return type
 * would break both uses.
 */
export function fail(code: Refusal, info?: unknown): never {
  // Throwing leaves the handler at once, and nothing here takes back what it has already changed.
  // Checks therefore belong before the first write, as in 'following/create', which looks for an
  // existing follow and for blocks before it adds anything.
  throw refusal(code, info)
}

/**
 * Builds the error without throwing it, for callers that need it as a value. For example,
 * 'INVALID_PARAM' with `{ param: 'name' }` gives status 400 and a body with the message "A
 * parameter is missing or wrong.", the code 'INVALID_PARAM', the id of that row and the info as it
 * was given.
 */
export function refusal(code: Refusal, info?: unknown): ApiError {
  // The names follow the order of a row: status, message, id. Message and id are both strings, so
  // the compiler wouldn't notice if they were swapped. The code sent to clients is the key of the
  // row and can differ from the id: ALT_USERNAME_TAKEN carries the id 'USERNAME_TAKEN', which is
  // also the key of another row with an id of its own.
  const [status, message, id] = refusals[code]
  // Without info the key is left out of the body altogether, instead of being there as undefined.
  // Only undefined counts as absent, so null, 0 and false are passed on.
  return new ApiError(status, { message, code, id, ...(info === undefined ? {} : { info }) })
}
