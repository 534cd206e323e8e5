import type { Contact } from '@/core/api/endpoints/contacts'
import type { UserDetailed } from '@/core/api/records/user'
import { ref, shallowRef } from 'vue'
import { apiRequest } from '@/core/api/request'
import { askForContacts, mayReadContacts, readContacts } from '@/core/platform/contacts'
import { showAlert, showError } from '@/core/popups/dialogs'
import { i18n } from '@/locales/i18n'
import { contactOf } from './invitation'

/** Looks for the people of the address book on this instance. Nothing of them stays on the device. */
export function useFriendFinder() {
  const texts = i18n.ts._contacts.find_friends
  /** undefined until the device has said so */
  const isAllowed = ref<boolean>()
  const isBusy = ref(false)
  const hasFailed = ref(false)
  const friends = shallowRef<UserDetailed[]>([])
  /** who can be invited */
  const others = shallowRef<Contact[]>([])

  async function look() {
    const found = await readContacts()
    const contacts = found.flatMap(contactOf)
    if (!contacts.length) {
      showAlert({ text: found.length ? texts.noUsableContacts : texts.noContacts })
      return
    }
    const { matches } = await apiRequest('contacts/import', { contacts })
    if (matches > 0)
      friends.value = await apiRequest('contacts/discover')
    others.value = matches > 0
      ? contacts.filter(({ identifier }) => !friends.value.some(({ username }) => username === identifier))
      : contacts
  }

  async function run(work: () => Promise<void>) {
    if (isBusy.value)
      return
    isBusy.value = true
    hasFailed.value = false
    await work().catch((error) => {
      hasFailed.value = true
      showError(error)
    })
    isBusy.value = false
  }

  /** On the press of a button, because the device may ask. */
  const importContacts = () => run(async () => {
    if (!await askForContacts()) {
      showAlert({ type: 'error', text: texts.permissionDenied })
      return
    }
    // Some devices allow it just this once.
    isAllowed.value = await mayReadContacts()
    await look()
  })

  async function start() {
    isAllowed.value = await mayReadContacts().catch((error) => {
      console.error('Whether contacts may be read is unknown:', error)
      return false
    })
    if (isAllowed.value)
      await run(look)
  }

  start()

  return { isAllowed, isBusy, hasFailed, friends, others, importContacts }
}
