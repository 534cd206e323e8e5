import { isNativePlatform } from './platform'

/** What the phone's address book tells of somebody. */
export interface DeviceContact {
  name?: string
  phones: string[]
  emails: string[]
}

/** What some browsers have for it: people pick contacts there each time, and nothing is allowed for later. */
interface ContactPicker {
  select: (properties: string[], options: { multiple: boolean }) => Promise<{ name?: string[], tel?: string[], email?: string[] }[]>
}

const picker = () => (navigator as { contacts?: ContactPicker }).contacts

/** Whether the address book can be read without asking. */
export async function mayReadContacts(): Promise<boolean> {
  if (!isNativePlatform)
    return false
  const { Contacts } = await import('@capacitor-community/contacts')
  return isGranted(await Contacts.checkPermissions())
}

/** Asks for permission where the device wants that. */
export async function askForContacts(): Promise<boolean> {
  if (!isNativePlatform)
    return !!picker()?.select
  const { Contacts } = await import('@capacitor-community/contacts')
  return isGranted(await Contacts.requestPermissions())
}

/** People can also allow a part of their address book. */
function isGranted({ contacts }: { contacts: string }): boolean {
  return contacts === 'granted' || contacts === 'limited'
}

export async function readContacts(): Promise<DeviceContact[]> {
  if (!isNativePlatform) {
    const picked = await picker()!.select(['name', 'tel', 'email'], { multiple: true })
    return picked.map(({ name, tel, email }) => ({ name: name?.[0], phones: tel ?? [], emails: email ?? [] }))
  }
  const { Contacts } = await import('@capacitor-community/contacts')
  const { contacts } = await Contacts.getContacts({ projection: { name: true, phones: true, emails: true } })
  return contacts.map(({ name, phones, emails }) => ({
    name: name?.display || name?.given || name?.family || undefined,
    phones: phones?.flatMap(({ number }) => number ?? []) ?? [],
    emails: emails?.flatMap(({ address }) => address ?? []) ?? [],
  }))
}
