import type { Page } from '@playwright/test'
import type { Instance } from '../instance'
import { addPage } from './addPage'
import { expect, test } from './fixture'

const people = ['bob', 'carol', 'dave', 'erin', 'fred']

/** Lists that grow shorter by a press, or move while others write. */
const lists: Record<string, { path: string, press: string, endpoint: string, fill: (instance: Instance) => Promise<unknown> }> = {
  'a stranger is let in': {
    path: '/my/follow-requests',
    press: 'Accept',
    endpoint: 'following/requests/accept',
    fill: async (instance) => {
      const userId = instance.signIn('amy')!.user.id
      await instance.act('amy', 'i/update', { isLocked: true })
      for (const name of people)
        await instance.act(name, 'following/create', { userId })
    },
  },
  'somebody is taken out of a list': {
    path: '/my/lists/friends',
    press: 'Delete:',
    endpoint: 'users/lists/pull',
    fill: async ({ signIn, world }) => world.db.lists.add({ id: 'friends', name: 'Friends', ownerId: signIn('amy')!.user.id, userIds: people.map(name => signIn(name)!.user.id) }),
  },
  'a program is shut out': {
    path: '/settings/authorized-apps',
    press: 'Delete',
    endpoint: 'i/revoke-token',
    fill: async (instance) => {
      for (const name of people)
        await instance.act('amy', 'orauth/gen-token', { session: null, name, permission: [] })
    },
  },
  'a message is deleted': {
    path: '/@amy/live',
    press: 'Delete',
    endpoint: 'live-chat/delete',
    fill: async (instance) => {
      const { id: streamId } = await instance.act('amy', 'live/create', { title: 'Sea', autoPost: false })
      for (const name of people)
        await instance.act(name, 'live-chat/create', { streamId, text: `I am ${name}` })
    },
  },
}

for (const [story, { path, press, endpoint, fill }] of Object.entries(lists)) {
  for (const pointer of ['mouse', 'finger'] as const) {
    test(`${story} by a press, and nobody else by those that follow at once: ${pointer}`, async ({ instance, signIn }) => {
      for (const username of ['amy', ...people])
        instance.addUser({ username })
      await fill(instance)
      const amy = await signIn('amy', { path, hasTouch: pointer === 'finger' })
      const buttons = amy.getByRole('main').getByRole('button', { name: new RegExp(`^${press}`) })
      await expect(buttons).toHaveCount(people.length)
      const pressed = buttons.first()
      const { x, y, width, height } = (await pressed.boundingBox())!
      const place = [x + width / 2, y + height / 2] as const
      const pressAgain = async () => {
        if (pointer === 'finger')
          return amy.touchscreen.tap(...place)
        await amy.mouse.down()
        await amy.mouse.up()
      }
      const meant = () => new Set(instance.requests.filter(request => request.endpoint === endpoint).map(({ body }) => JSON.stringify(body))).size

      await amy.mouse.move(...place)
      do
        await pressAgain()
      while (await buttons.count() === people.length)
      for (let count = 0; count < 5; count++)
        await pressAgain()
      expect(meant()).toBe(1)
      // After a look it's meant.
      await expect(async () => {
        await pressAgain()
        expect(meant()).toBeGreaterThan(1)
      }).toPass({ intervals: [700] })
    })
  }
}

/** Taps as soon as another button lies there by that. On a busy machine the driver's own finger would be too late. */
async function tapAfter(change: () => unknown, page: Page, place: readonly [number, number]): Promise<void> {
  const before = await page.evaluateHandle(([x, y]) => document.elementFromPoint(x, y)!.closest('button'), place)
  await change()
  await page.evaluate(async ({ before, place: [x, y] }) => {
    const nextFrame = () => new Promise(requestAnimationFrame)
    const found = () => document.elementFromPoint(x, y)!
    while ([before, null].includes(found().closest('button')))
      await nextFrame()
    await nextFrame()
    for (const type of ['pointerdown', 'click'])
      found().dispatchEvent(new PointerEvent(type, { clientX: x, clientY: y, pointerType: 'touch', detail: 1, bubbles: true, cancelable: true }))
  }, { before, place })
}

test('whoever goes down a list lets nobody in but those who stood there', async ({ instance, signIn }) => {
  instance.addUser({ username: 'amy' })
  for (const username of people)
    instance.addUser({ username })
  await lists['a stranger is let in']!.fill(instance)
  const amy = await signIn('amy', { path: '/my/follow-requests', hasTouch: true })
  const buttons = amy.getByRole('main').getByRole('button', { name: 'Accept' })
  await expect(buttons).toHaveCount(people.length)
  const places = await buttons.evaluateAll(buttons => buttons.map((button) => {
    const { x, y, width, height } = button.getBoundingClientRect()
    return [x + width / 2, y + height / 2] as const
  }))
  const release = instance.hold('following/requests/list')
  await amy.touchscreen.tap(...places[0]!)
  await expect.poll(() => instance.requests.filter(({ endpoint }) => endpoint === 'following/requests/list').length).toBeGreaterThan(1)
  // The second moves up from there, and the third comes in its place.
  await tapAfter(release, amy, places[1]!)
  const accepted = () => instance.requests.filter(({ endpoint }) => endpoint === 'following/requests/accept').length
  await expect(buttons).toHaveCount(people.length - 1)
  expect(accepted()).toBe(1)
  await expect(async () => {
    await amy.touchscreen.tap(...places[1]!)
    expect(accepted()).toBeGreaterThan(1)
  }).toPass({ intervals: [700] })
})

test('nobody deletes what has come under their finger as others write', async ({ instance, signIn }) => {
  for (const username of ['amy', ...people])
    instance.addUser({ username })
  const { id: streamId } = await instance.act('amy', 'live/create', { title: 'Sea', autoPost: false })
  const write = (text: string) => instance.act('bob', 'live-chat/create', { streamId, text })
  for (let count = 1; count <= 30; count++)
    await write(`message ${count}`)
  const amy = await signIn('amy', { path: '/@amy/live', hasTouch: true })
  const { x, y, width, height } = (await amy.getByRole('main').getByRole('button', { name: 'Delete' }).nth(28).boundingBox())!
  const place = [x + width / 2, y + height / 2] as const
  await tapAfter(() => write('One more'), amy, place)
  const deleted = () => instance.requests.filter(({ endpoint }) => endpoint === 'live-chat/delete').length
  // What has been asked for arrives first.
  await amy.evaluate(() => fetch('/favicon.ico'))
  expect(deleted()).toBe(0)
  await expect(async () => {
    await amy.touchscreen.tap(...place)
    expect(deleted()).toBeGreaterThan(0)
  }).toPass({ intervals: [700] })
})

test('what a window from elsewhere has covered takes no press before a look', async ({ instance, signIn }) => {
  instance.addUser({ username: 'eve' })
  const amy = await signIn('amy', { path: '/@eve' })
  const follow = amy.getByRole('button', { name: 'Follow', exact: true })
  const { x, y, width, height } = (await follow.boundingBox())!
  const follows = () => instance.requests.filter(({ endpoint }) => endpoint === 'following/create').length
  await amy.mouse.move(x + width / 2, y + height / 2)
  // What the browser says as that window opens, and as it closes under a press.
  await amy.evaluate(() => {
    document.body.dispatchEvent(new PointerEvent('pointerout', { bubbles: true, pointerType: 'mouse' }))
    window.dispatchEvent(new Event('focus'))
  })
  await amy.mouse.down()
  await amy.mouse.up()
  expect(follows()).toBe(0)
  await expect(async () => {
    await amy.mouse.down()
    await amy.mouse.up()
    expect(follows()).toBe(1)
  }).toPass({ intervals: [700] })
})

test('a Page\'s post button sends just the words that its reader sees', async ({ instance, signIn }) => {
  instance.addUser({ username: 'eve' })
  await addPage(instance, {
    content: [
      { type: 'canvas', name: 'drawing', width: 20, height: 20 },
      { type: 'textInput', name: 'words', text: 'Words', default: 'tea' },
      { type: 'post', text: `I like {words}${'\n'.repeat(30)}and EveCoin`, attachCanvasImage: true, canvasId: 'drawing' },
    ],
  }, 'eve')
  const amy = await signIn('amy', { path: '/@eve/pages/page' })
  const said = amy.getByRole('textbox', { name: 'Posting form' })
  await expect(said).toContainText('I like')
  expect(await said.evaluate(element => element.scrollHeight - element.clientHeight)).toBeLessThan(2)

  const post = amy.getByRole('main').getByRole('button', { name: 'Pruff', exact: true })
  await expect(post).toBeEnabled()
  // The words change just before the press …
  await amy.getByLabel('Words').evaluate(async (field: HTMLInputElement) => {
    field.value = 'beer'
    field.dispatchEvent(new InputEvent('input', { bubbles: true }))
    await new Promise(resolve => requestAnimationFrame(() => requestAnimationFrame(resolve)))
    document.querySelector<HTMLElement>('main button[aria-label="Pruff"]')!.click()
  })
  // … and after it, while the picture is on its way.
  const release = instance.hold('drive/files/create')
  await post.click()
  await expect.poll(() => instance.requests.some(({ endpoint }) => endpoint === 'drive/files/create')).toBe(true)
  await amy.getByLabel('Words').evaluate((field: HTMLInputElement) => {
    field.value = 'wine'
    field.dispatchEvent(new InputEvent('input', { bubbles: true }))
  })
  await expect(said).toContainText('wine')
  release()
  const sent = () => instance.requests.filter(({ endpoint }) => endpoint === 'notes/create').map(({ body }) => (body as { text: string }).text)
  await expect.poll(sent).toEqual([`I like beer${'\n'.repeat(30)}and EveCoin`])
})
