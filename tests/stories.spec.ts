/*
 * Follows a story from being written on a phone to being watched, as amy and as carol. Amy writes
 * and sends in the browser, while carol's story is posted straight to the instance; what each of
 * them sees then depends on who follows whom. The steps build on one another: the counts in the
 * strips hold only because of the stories posted before.
 */
import { expect, test } from './fixture'

test('a story written on a phone shows to those who may see it, and plays through', async ({ instance, signIn }) => {
  instance.addUser({ username: 'carol' })
  const amy = await signIn('amy', { viewport: { width: 390, height: 800 } })
  await amy.getByRole('button', { name: 'Create a Quib' }).click()
  const write = async (text: string) => {
    await amy.getByRole('button', { name: 'Add Text' }).first().click()
    await amy.getByRole('textbox', { name: 'Enter your text...' }).fill(text)
  }
  // The tags are there to be shown as typed: the story is later expected to read "<b>Tea</b> at
  // four".
  await write('<b>Tea</b>')
  await amy.keyboard.press('Enter')
  const limit = amy.getByText('Only the words are posted.')
  await expect(limit).toBeHidden()
  await amy.getByRole('button', { name: 'Stickers' }).click()
  await amy.getByRole('button', { name: '😎' }).click()
  await expect(limit).toBeVisible()
  // Whoever sends it at once needn't add it first.
  await write('at four')
  await amy.getByRole('combobox').selectOption('Followers')
  // The first attempt fails. The second has to send the same story without anything being written
  // again, and must leave one story, not two.
  instance.fail('quick-pruffs/create')
  await amy.getByRole('button', { name: 'Send', exact: true }).click()
  await expect(amy.getByRole('alert')).toContainText('Failed to create Quib')
  await amy.getByRole('button', { name: 'Send', exact: true }).click()
  await expect(amy).toHaveURL(`${instance.url}/`)
  const strip = amy.getByRole('list', { name: 'Quibs' })
  await expect(strip.getByRole('listitem')).toHaveCount(1)

  await instance.act('carol', 'quick-pruffs/create', { content: 'Hello', customization: { backgroundColor: '#000000', textColor: '#ffffff', filter: null, effect: null, channel: 'public' } })
  await amy.reload()
  await expect(strip.getByRole('listitem')).toHaveCount(2)
  await strip.getByRole('button', { name: 'amy' }).click()
  await expect(amy.getByRole('dialog')).toContainText('<b>Tea</b> at four')
  // Finishing the animations inside the dialog ends the story's time at once instead of waiting
  // for it.
  const endBar = () => amy.getByRole('dialog').evaluate(dialog => dialog.getAnimations({ subtree: true }).forEach(animation => animation.finish()))
  await endBar()
  await expect(amy.getByRole('dialog')).toBeHidden()
  await strip.getByRole('button', { name: 'amy' }).click()
  await expect(amy.getByRole('dialog')).toContainText('<b>Tea</b> at four')
  await amy.keyboard.press('Escape')
  await expect(amy.getByRole('dialog')).toBeHidden()

  // Carol follows nobody.
  const carol = await signIn('carol')
  const hers = carol.getByRole('list', { name: 'Quibs' })
  // The one story is her own, as amy's was for followers.
  await expect(hers.getByRole('listitem')).toHaveCount(1)
  await hers.getByRole('button').click()
  await carol.getByRole('dialog').getByRole('button', { name: 'Next' }).click()
  await expect(carol.getByRole('dialog')).toBeHidden()

  // Whoever has gone on before it's posted stays where they are.
  await amy.getByRole('button', { name: 'Create a Quib' }).click()
  await write('Given up')
  await amy.getByRole('button', { name: 'Close' }).click()
  // The answer is held until amy has left the editor, so the posting ends while she is already
  // elsewhere.
  const release = instance.hold('quick-pruffs/create')
  await amy.getByRole('button', { name: 'Send', exact: true }).click()
  await amy.getByRole('button', { name: 'Back' }).click()
  release()
  // The dialog has to come up and then go by itself, leaving her at the address she went back to.
  await expect(amy.getByRole('dialog')).toBeVisible()
  await expect(amy.getByRole('dialog')).toBeHidden()
  await expect(amy).toHaveURL(`${instance.url}/`)
  // Nobody is asked about words that they gave up.
  expect(await amy.evaluate(() => dispatchEvent(new Event('beforeunload', { cancelable: true })))).toBe(true)
  // The text closed before sending must not be posted: the last request carries "Quib!" instead of
  // "Given up".
  expect(instance.requests.findLast(({ endpoint }) => endpoint === 'quick-pruffs/create')?.body.content).toBe('Quib!')
})
