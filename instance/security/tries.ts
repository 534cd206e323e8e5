import type { Refusal } from '../errors'
import type { Person } from '../users/records'
import { isPassword } from '../account/credentials'
import { fail } from '../errors'

const mostFailedTries = 20
const forgottenAfter = 5 * 60_000

const failedTries = new WeakMap<Person, number[]>()

/** Nobody may guess on: passwords, codes and keys of an account are counted together. Gives what refuses a wrong one. */
export function beginTry(person: Person): (code: Refusal) => never {
  const recent = (failedTries.get(person) ?? []).filter(time => time > Date.now() - forgottenAfter)
  failedTries.set(person, recent)
  if (recent.length >= mostFailedTries)
    fail('TOO_MANY_TRIES')
  return (code) => {
    recent.push(Date.now())
    return fail(code)
  }
}

export function requirePassword(person: Person, password: string) {
  const refuse = beginTry(person)
  if (!isPassword(password, person.secrets.passwordHash))
    refuse('WRONG_PASSWORD')
}
