/*
 * Holds the state of the sign-up form and sends it. The form's fields are refs, from which the
 * address note, the password's strength and the blocking follow. Sending asks for the account as a
 * visitor, then either signs in to it and passes on the credential, or, where the instance
 * requires a mail address, leaves the rest to the mail. A failure in either frees the form for
 * another try.
 */
import type { Credential } from '@/core/api/endpoints/account'
import { computed, ref, shallowRef, watch } from 'vue'
import { $instance } from '@/core/instance/instanceMeta'
import { showAlert } from '@/core/popups/dialogs'
import { i18n } from '@/locales/i18n'
import { askAsVisitor } from './askAsVisitor'
import { useEmailCheck } from './availability'
import { passwordStrength } from './passwordStrength'
import { pendingInviteCode } from './pendingInvite'
import { signInToNew } from './signInToNew'

interface SignupEvents {
  /** the account exists, and this is its credential */
  signup: (reply: Credential) => void
  /** a link in a mail completes the account */
  emailPending: () => void
  /** captchas have to be solved again */
  failed: () => void
}

export function useSignup(events: SignupEvents) {
  const username = ref('')
  const emailAddress = ref('')
  const password = ref('')
  const retypedPassword = ref('')
  const invitationCode = ref(pendingInviteCode.get() ?? '')
  const tosAgreed = ref(false)
  const hcaptcha = ref<string | null>(null)
  const recaptcha = ref<string | null>(null)
  const isSubmitting = ref(false)
  // Made once for the form, not for each try: it remembers that an earlier answer went missing, so
  // a retry that is refused still tries to sign in.
  const signIn = signInToNew()

  const emailNote = useEmailCheck(emailAddress)
  const strength = computed(() => passwordStrength(password.value))

  // Only a change of the second field is judged: whoever corrects the first one is on the way there.
  const passwordsMatch = shallowRef<boolean>()
  watch(retypedPassword, retyped => passwordsMatch.value = retyped ? retyped === password.value : undefined)

  // Terms and captchas count only where the instance has them, and passwords only when known to
  // differ: undefined doesn't block.
  const isBlocked = computed(() => isSubmitting.value
    || (!!$instance.tosUrl && !tosAgreed.value)
    || (!!$instance.enableHcaptcha && !hcaptcha.value)
    || (!!$instance.enableRecaptcha && !recaptcha.value)
    || passwordsMatch.value === false)

  async function submit(): Promise<void> {
    if (isSubmitting.value)
      return
    isSubmitting.value = true
    const account = { username: username.value, password: password.value }
    try {
      const creation = askAsVisitor('signup', {
        ...account,
        'emailAddress': emailAddress.value,
        'invitationCode': invitationCode.value || pendingInviteCode.get(),
        'hcaptcha-response': hcaptcha.value,
        'g-recaptcha-response': recaptcha.value,
      })
      // Without this await a rejection would slip past the catch below. The creation goes in
      // unawaited, because `signIn` has to see how it failed.
      if (!$instance.emailRequiredForSignup)
        return events.signup(await signIn(account, creation))
      await creation
      showAlert({
        type: 'success',
        title: i18n.ts._signup.almostThere,
        text: i18n.t('_signup.emailSent', { email: emailAddress.value }),
      })
      events.emailPending()
    }
    catch (error) {
      console.error(error)
      // Only a failure resets this; after a success the form can't be sent again.
      isSubmitting.value = false
      events.failed()
      showAlert({ type: 'error', text: i18n.ts.somethingHappened })
    }
  }

  return {
    username,
    emailAddress,
    password,
    retypedPassword,
    invitationCode,
    tosAgreed,
    hcaptcha,
    recaptcha,
    emailNote,
    strength,
    passwordsMatch,
    isBlocked,
    isSubmitting,
    submit,
  }
}
