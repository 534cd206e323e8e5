/*
 * Takes one antenna through its whole life in the browser, from the timeline's menu to its
 * deletion. Saving and deleting are each refused once by the instance, and pressing again must
 * then work without filling in anything anew. The steps build on each other: the antenna made
 * first is the one that is read, renamed and deleted later.
 */
import { expect, test } from './fixture'

test('an antenna is reached from the timeline, made, changed and deleted', async ({ instance, signIn }) => {
  instance.addUser({ username: 'ben' })
  instance.addUser({ username: 'cleo', host: 'far.example' })
  const amy = await signIn('amy')
  await amy.getByRole('button', { name: 'Lists' }).click()
  await amy.getByRole('menuitem', { name: 'Manage Antennas' }).click()
  await amy.getByRole('link', { name: 'Add' }).click()

  await amy.getByRole('textbox', { name: 'Name', exact: true }).fill('Boats')
  await amy.getByLabel('Antenna source').press('Enter')
  await amy.getByRole('menuitem', { name: 'Pruffs from specific users' }).click()
  for (const name of ['ben', 'cleo']) {
    await amy.getByRole('button', { name: 'Add a user' }).click()
    const dialog = amy.getByRole('dialog')
    await dialog.getByRole('textbox').first().fill(name)
    await dialog.getByText(`@${name}`).first().click()
    await dialog.getByRole('button', { name: 'OK' }).click()
    // The next round opens a dialog of the same role, so the old one must be gone before.
    await expect(dialog).toBeHidden()
  }
  await expect(amy.getByLabel('Users')).toHaveValue('@ben\n@cleo@far.example')
  instance.fail('antennas/create', { message: 'Not now' })
  await amy.getByRole('button', { name: 'Save' }).click()
  await amy.getByRole('dialog').filter({ hasText: 'Not now' }).getByRole('button', { name: 'Got it!' }).click()
  await amy.getByRole('button', { name: 'Save' }).click()

  // The list was in the page cache meanwhile.
  const name = amy.getByRole('link', { name: 'Boats', exact: true })
  await expect(name).toBeVisible()
  // Written once the antenna exists, so that its timeline has a note of ben's to show.
  instance.addNote({ by: 'ben', text: 'Ahoy' })
  await amy.getByRole('link', { name: 'Timeline: Boats' }).click()
  await expect(amy.getByText('Ahoy')).toBeVisible()
  await amy.getByRole('button', { name: 'Settings' }).click()
  await amy.getByRole('textbox', { name: 'Name', exact: true }).fill('Ships')
  await amy.getByRole('button', { name: 'Save' }).click()
  // Opening it again from the list shows that the new name was stored, not just left in the field.
  await amy.getByRole('link', { name: 'Ships', exact: true }).click()
  await expect(amy.getByRole('textbox', { name: 'Name', exact: true })).toHaveValue('Ships')

  await amy.getByRole('button', { name: 'Delete' }).click()
  instance.fail('antennas/delete', { message: 'Not now' })
  await amy.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await amy.getByRole('dialog').filter({ hasText: 'Not now' }).getByRole('button', { name: 'Got it!' }).click()
  await amy.getByRole('button', { name: 'Delete' }).click()
  await amy.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  // The link shows that the list is back, so the missing name below isn't just a page still
  // loading.
  await expect(amy.getByRole('link', { name: 'Add' })).toBeVisible()
  await expect(amy.getByRole('link', { name: 'Ships', exact: true })).toBeHidden()

  await amy.getByRole('link', { name: 'Add' }).click()
  // Nothing of the antenna edited before may be left in the form for a new one.
  await expect(amy.getByRole('textbox', { name: 'Name', exact: true })).toHaveValue('')
})
