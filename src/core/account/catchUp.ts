import { apiRequest, isRefusedForGood, isSignedOut } from '../api/request'
import { retryPause } from '../retryPause'
import { renewAccount } from './account'

let nextTry: ReturnType<typeof setTimeout> | undefined

/** Asks for the account's present state, again and again until the server tells it: what is shown of it may not be true. */
export async function catchUpWithAccount(failures = 1): Promise<void> {
  clearTimeout(nextTry)
  try {
    await renewAccount(apiRequest('i'))
  }
  catch (error) {
    console.warn('The account\'s present state is unknown:', error)
    if (isRefusedForGood(error) || isSignedOut(error))
      return
    nextTry = setTimeout(catchUpWithAccount, retryPause(failures), failures + 1)
  }
}
