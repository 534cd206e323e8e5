/*
 * Checks the settings that shut out instances and people, both when the server accepts a change
 * and when it refuses one. The tests let one request fail on purpose, look for the reason on the
 * page, and ask the instance itself where the page alone would prove little.
 */
import { expect, test } from './fixture'

test.describe('among people of several instances', () => {
  test.use({ instanceOptions: { sample: true } })

  test('whoever mutes an instance hears nothing of it, and what was refused can be sent again', async ({ instance, signIn }) => {
    const page = await signIn('noor', { path: '/settings/instance-mute' })
    // Asks the server for the timeline, not the page, so the mute has to have taken effect there.
    const hosts = async () => new Set((await instance.act('noor', 'notes/global-timeline', { limit: 100 })).map(({ user }) => user.host))
    expect(await hosts()).toContain('far.example')
    const field = page.getByRole('textbox', { name: 'Instances to mute' })
    const save = page.getByRole('button', { name: 'Save' })

    await field.fill('  far.example \n\nother.example')
    instance.fail('i/update', { message: 'Not now' })
    await save.click()
    await page.getByRole('dialog').filter({ hasText: 'Not now' }).getByRole('button', { name: 'Got it!' }).click()
    // After a refusal the field keeps the text exactly as typed, with its blanks and empty line.
    // Only the accepted save tidies it to two plain hosts.
    await expect(field).toHaveValue('  far.example \n\nother.example')
    await save.click()
    await expect(field).toHaveValue('far.example\nother.example')
    await expect(save).toBeDisabled()
    expect(await hosts()).not.toContain('far.example')
  })
})

test('people who were shut out stand in two lists, and a refused removal is told', async ({ instance, signIn }) => {
  const { user: bob } = instance.addUser({ username: 'bob' })
  const page = await signIn('amy', { path: '/settings/mute-block' })
  await instance.act('amy', 'blocking/create', { userId: bob.id })
  await page.getByRole('tab', { name: 'Blocked people' }).click()
  await expect(page.getByRole('main').getByRole('link', { name: '@bob' })).toHaveAttribute('href', '/@bob')

  await page.getByRole('main').getByRole('link', { name: 'Blocked people' }).click()
  // Set just before the click, so that the refusal meets the removal.
  instance.fail('blocking/delete', { message: 'Not now' })
  await page.getByRole('button', { name: 'Unblock' }).click()
  await expect(page.getByText('Not now')).toBeVisible()
})
