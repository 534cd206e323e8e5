import type { Credential, SecurityKeyChallenge } from '@/core/api/endpoints/account'
import type { UserDetailed } from '@/core/api/records/user'
import { onScopeDispose, ref, shallowRef, watch } from 'vue'
import { alertAccountSuspended } from '@/core/account/signIn'
import { errorText } from '@/core/api/errorText'
import { isAPIError } from '@/core/api/request'
import { showAlert } from '@/core/popups/dialogs'
import { plain } from '@/core/text/plain'
import { i18n } from '@/locales/i18n'
import { askAsVisitor } from './askAsVisitor'
import { askSecurityKey } from './securityKey'

// The server wants an answer to its captchas, though this form shows none.
const noCaptcha = { 'hcaptcha-response': null, 'g-recaptcha-response': null }

/** The two steps of signing in: name and password, then a one-time code or a security key for who has set them up. */
export function useSignin(onLogin: (reply: Credential) => unknown, givenName = '') {
  const username = ref(givenName)
  /** Blanks come along with a name or a code that is pasted. */
  const typedName = () => username.value.trim()
  const password = ref('')
  const token = ref('')
  /** whom the name in the field belongs to, once the server has told */
  const user = shallowRef<UserDetailed>()
  const isSigning = ref(false)
  const isSecondStep = ref(false)
  const challenge = shallowRef<SecurityKeyChallenge>()
  const isAskingKey = ref(false)

  let isClosed = false
  onScopeDispose(() => isClosed = true)
  async function finish(reply: Credential): Promise<void> {
    // Who closes the form while the server is still thinking doesn't want to be signed in any more.
    if (isClosed)
      return
    await onLogin(reply)
    // Where the account couldn't be fetched, people go on here.
    isSigning.value = false
  }

  let lookup: Promise<void> | undefined
  function lookUp(): void {
    const name = typedName()
    const found = (answer?: UserDetailed) => {
      if (name === typedName())
        user.value = answer
    }
    lookup = askAsVisitor('users/show', { username: name }).then(found, () => found())
  }
  watch(username, () => {
    user.value = undefined
    lookUp()
  }, { flush: 'sync' })
  if (givenName)
    lookUp()

  async function submit(): Promise<void> {
    if (isSigning.value)
      return
    isSigning.value = true
    // A form that the browser fills in is sent before we know whether the account needs a second step.
    await lookup
    if (!user.value) {
      // Nobody has that name, or the server could not be reached while it was typed.
      lookUp()
      await lookup
    }
    try {
      const hasKey = user.value?.securityKeys && 'PublicKeyCredential' in window
      if (!isSecondStep.value && user.value?.twoFactorEnabled && !hasKey)
        return showSecondStep()
      const reply = await signIn(isSecondStep.value ? { token: token.value.replace(/\s/g, '') } : {})
      if ('challenge' in reply)
        showSecondStep(reply)
      else
        await finish(reply)
    }
    catch (error) {
      showRefusal(error)
      challenge.value = undefined
      isSecondStep.value = false
      token.value = ''
      isSigning.value = false
    }
  }

  function showSecondStep(received?: SecurityKeyChallenge): void {
    challenge.value = received
    isSecondStep.value = true
    isSigning.value = false
    askKey()
  }

  /** Refusing the browser's prompt is no error: the code field is there too. */
  async function askKey(): Promise<void> {
    if (!challenge.value)
      return
    isAskingKey.value = true
    const proof = await askSecurityKey(challenge.value).catch(() => undefined)
    isAskingKey.value = false
    // A code may have been sent meanwhile: one sign-in is enough.
    if (!proof || isSigning.value)
      return
    isSigning.value = true
    try {
      await finish(await signIn(proof) as Credential)
    }
    catch {
      showAlert({ type: 'error', text: i18n.ts.signinFailed })
      isSigning.value = false
    }
  }

  function signIn(proof: object = {}) {
    const hasNoPasswordYet = user.value?.usePasswordLessLogin && !isSecondStep.value
    return askAsVisitor('signin', {
      username: typedName(),
      password: hasNoPasswordYet ? '' : password.value,
      ...noCaptcha,
      ...proof,
    })
  }

  return { username, password, token, user, isSigning, isSecondStep, isAskingKey, submit, askKey }
}

function showRefusal(error: unknown): void {
  const id = isAPIError(error) ? error.id : undefined
  if (id === 'e03a5f46-d309-4865-9b69-56282d94e1eb') {
    alertAccountSuspended()
    return
  }
  const reasons: Record<string, string> = {
    '6cc579cc-885d-43d8-95c2-b8c7fc963280': i18n.ts.noSuchUser,
    '932c904e-9460-45b7-9ce6-7ed33be7eb2c': i18n.ts.incorrectPassword,
    '22d05606-fbcf-421a-a2db-b32610dcfd1b': i18n.ts.rateLimitExceeded,
  }
  const reason = reasons[id ?? '']
  if (!reason)
    console.error(error)
  showAlert({ type: 'error', title: i18n.ts.loginFailed, text: reason ?? plain(errorText(error)) })
}
