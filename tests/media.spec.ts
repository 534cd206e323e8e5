/*
 * Opens the pictures of sample notes in a viewer and closes them again, by mouse, keyboard and the
 * browser's history. The notes are found by a piece of their text in the instance's data. Two of
 * the tests allow motion, since they act while the viewer is still opening.
 */
import { expect, test } from './fixture'

test.use({ instanceOptions: { sample: true } })

test('pictures open over the page, and sensitive ones only when asked for', async ({ instance, signIn }) => {
  // A note may have no text, which counts as no match. If no note matches at all, reading the id
  // throws and the test ends there.
  const noteWith = (text: string) => instance.world.db.notes.find(note => note.text?.includes(text) ?? false)!.id
  const amy = await signIn('amy', { path: `/notes/${noteWith('Four from last')}` })
  await amy.getByRole('link', { name: 'lighthouse' }).click()
  const viewer = amy.locator('.pswp')
  // The lighthouse is the third of four pictures, so a single step to the right reaches the last.
  await expect(viewer.getByText('3 / 4')).toBeVisible()
  await expect(viewer.getByRole('link', { name: /download/i })).toHaveAttribute('href', /lighthouse|files/)
  await amy.keyboard.press('ArrowRight')
  await expect(viewer.getByText('4 / 4')).toBeVisible()
  await amy.keyboard.press('Escape')
  await expect(viewer).toHaveCount(0)

  await amy.goto(`/notes/${noteWith('You were warned')}`)
  await amy.getByRole('button', { name: /Show/ }).first().click()
  const covers = amy.getByRole('button', { name: /NSFW/ })
  await expect(covers).toHaveCount(2)
  await covers.first().click()
  await expect(covers).toHaveCount(1)
  await amy.getByRole('button', { name: 'Hide' }).last().press('Enter')
  // Hiding a picture has to hand the focus to a cover, or the Enter that follows would reach
  // nothing.
  await expect(covers.first()).toBeFocused()
  await amy.keyboard.press('Enter')
  await expect(covers).toHaveCount(1)
  // The other one stays covered in the viewer too, which goes with its page.
  await amy.getByRole('link', { name: 'coffee' }).click()
  // One picture is uncovered and one covered, so the viewer may hold a single slide.
  await expect(viewer).toHaveClass(/pswp--one-slide/)
  await amy.goBack()
  await expect(viewer).toHaveCount(0)
})

test('the next picture comes, though the first is still opening', async ({ instance, signIn }) => {
  const { id } = instance.world.db.notes.find(note => note.text?.includes('Four from last') ?? false)!
  const amy = await signIn('amy', { path: `/notes/${id}`, reducedMotion: 'no-preference' })
  await amy.getByRole('link', { name: 'lighthouse' }).click()
  await amy.getByRole('button', { name: 'Next' }).click()
  await expect(amy.getByText('4 / 4')).toBeVisible()
})

test('a picture that is zoomed while it still opens can be closed', async ({ instance, signIn }) => {
  const { id } = instance.world.db.notes.find(note => note.text?.includes('Four from last') ?? false)!
  const amy = await signIn('amy', { path: `/notes/${id}`, reducedMotion: 'no-preference' })
  await amy.getByRole('link', { name: 'lighthouse' }).click()
  const viewer = amy.locator('.pswp')
  // The clicks run inside the page, one a frame. A click from the test would first wait until the
  // button stands still, and so miss the opening.
  await viewer.getByRole('button', { name: 'Zoom' }).evaluate(async (button: HTMLElement) => {
    // Again and again, as it depends on the moment.
    for (let frame = 0; frame < 60; frame++) {
      button.click()
      await new Promise(requestAnimationFrame)
    }
  })
  // Escape is pressed anew in every round, as a single press may come too early. The short timeout
  // lets the next round begin after a second.
  await expect(async () => {
    await amy.keyboard.press('Escape')
    await expect(viewer).toHaveCount(0, { timeout: 1000 })
  }).toPass()
})
