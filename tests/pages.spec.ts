import type { Instance } from '../instance'
import type { PageDocument, PageSettings } from '@/core/api/records/page'
import { expect, test } from './fixture'

function addPage(instance: Instance, settings: Omit<Partial<PageSettings>, 'content'> & { content?: object[] }) {
  return instance.act('amy', 'pages/create', {
    title: 'A Page',
    name: 'page',
    summary: null,
    font: 'sans-serif',
    script: '',
    hideTitleWhenPinned: false,
    alignCenter: false,
    isPublic: true,
    variables: [],
    eyeCatchingImageId: null,
    ...settings,
    content: (settings.content ?? []) as PageSettings['content'],
  }) as Promise<PageDocument>
}

const script = `
#canvas = OvPages:get_canvas("drawing")
canvas.fill_rect(0 0 10 10)
$heard <- "nothing"
OvPages:updated(@(name value) { heard <- name })
@cheer() { heard <- "a cheer" }
`

test('a Page answers its readers', async ({ instance, signIn }) => {
  instance.addUser({ username: 'amy' })
  const note = instance.addNote({ by: 'amy', text: 'Worth showing' })
  await addPage(instance, {
    name: 'a/b?',
    title: 'All & more',
    script,
    variables: [
      { id: '1', name: 'double', type: 'multiply', args: [{ id: '2', type: 'ref', value: 'n' }, { id: '3', type: 'number', value: 2 }] },
      { id: '4', name: 'heard', type: 'lumiScriptVar', value: 'heard' },
    ],
    content: [
      { type: 'text', text: 'Hello **{NAME}**, twice {n} is {double}. Heard: {heard}. Said: {said}. Took: {choice}. Counted: {count}' },
      { type: 'iframe', text: 'no such block' },
      { type: 'text', text: { length: 3 } },
      { type: 'numberInput', name: 'n', text: 'Number', default: 2 },
      { type: 'textInput', name: 'said', text: 'Words' },
      { type: 'radioButton', name: 'choice', title: 'Fruit', values: ['apple', 'pear'] },
      { type: 'counter', name: 'count', text: 'Add five', inc: 5 },
      { type: 'switch', name: 'more', text: 'Show more' },
      { type: 'if', var: 'more', children: [{ type: 'section', title: 'Further', children: [{ type: 'section', title: 'Within' }] }] },
      { type: 'canvas', name: 'drawing', width: 20, height: 20 },
      { type: 'button', text: 'Cheer', action: 'callLumiScript', fn: 'cheer' },
      { type: 'button', text: 'Tell', action: 'dialog', content: 'It is {double}' },
      { type: 'button', text: 'Send', action: 'pushEvent', event: 'sent', message: 'Thanks for {n}', var: 'double' },
      { type: 'note', note: note.id },
      { type: 'post', text: 'I have {n}', attachCanvasImage: true, canvasId: 'drawing' },
    ],
  })
  const ben = await signIn('ben', { path: '/@amy/pages' })
  await ben.getByRole('link', { name: 'All & more' }).click()
  const text = ben.getByText('Hello')
  await expect(text).toHaveText('Hello ben, twice 2 is 4. Heard: nothing. Said: . Took: . Counted: 0')
  await ben.getByLabel('Number').fill('7')
  await expect(text).toContainText('twice 7 is 14. Heard: n.')
  await ben.getByRole('button', { name: 'Add five' }).click()
  await ben.getByLabel('Words').fill('*yes*')
  await ben.getByLabel('pear').check({ force: true })
  await expect(text).toContainText('twice 7 is 14. Heard: choice. Said: yes. Took: pear. Counted: 5')
  await ben.getByRole('button', { name: 'Cheer' }).click()
  await expect(text).toContainText('Heard: a cheer.')

  await expect(ben.getByRole('heading', { name: 'Further' })).toBeHidden()
  await ben.getByRole('switch', { name: 'Show more' }).check({ force: true })
  await expect(ben.getByRole('heading', { name: 'Within', level: 3 })).toBeVisible()
  await expect(ben.getByText('Worth showing')).toBeVisible()

  const dialog = ben.getByRole('dialog')
  await ben.getByRole('button', { name: 'Tell' }).click()
  await dialog.filter({ hasText: 'It is 14' }).getByRole('button').click()
  instance.fail('page-push', { message: 'Not now' })
  await ben.getByRole('button', { name: 'Send', exact: true }).click()
  await dialog.filter({ hasText: 'Not now' }).getByRole('button').click()
  await ben.getByRole('button', { name: 'Send', exact: true }).click()
  await dialog.filter({ hasText: 'Thanks for 7' }).getByRole('button').click()
  expect(instance.requests.findLast(({ endpoint }) => endpoint === 'page-push')!.body).toMatchObject({ event: 'sent', var: 14 })

  const post = ben.getByRole('article').getByRole('button', { name: 'Pruff', exact: true })
  await post.click()
  await expect(post).toBeDisabled()
  await expect.poll(() => instance.world.db.notes.find(({ text }) => text === 'I have 7')?.fileIds).toHaveLength(1)

  await ben.getByRole('button', { name: 'Like', exact: true }).last().click()
  await expect(ben.getByRole('button', { name: 'Take back your like' })).toHaveText('1')
})

test('the script of a Page ends when somebody leaves it, and begins anew', async ({ instance, visit }) => {
  instance.addUser({ username: 'amy' })
  const { id } = await addPage(instance, {
    script: '$n <- 0 Async:interval(1 @() { n <- (n + 1) Ov:save("n" n) })',
    variables: [{ id: '1', name: 'n', type: 'lumiScriptVar', value: 'n' }],
    content: [{ type: 'text', text: 'For {NAME}visitors: {n}' }],
  })
  const page = await visit({ path: '/pages' })
  const count = () => page.evaluate(id => Number(localStorage.getItem(`lumiscript:pages:${id}:n`)), id)
  await page.getByRole('link', { name: 'A Page' }).click()
  await expect(page.getByText(/For visitors: \d+/)).toBeVisible()
  await expect.poll(count).toBeGreaterThan(1)
  await page.goBack()
  await page.getByRole('tab', { name: 'My Pages' }).click()
  const last = await count()
  await expect(page.getByRole('button', { name: 'Retry' })).toBeVisible()
  expect(await count()).toBe(last)
  await page.evaluate(() => localStorage.clear())
  await page.goForward()
  await expect.poll(count).toBeGreaterThan(0)
})
