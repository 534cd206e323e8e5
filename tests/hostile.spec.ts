import { storeUpload } from '../instance/drive/drive'
import { createNote } from '../instance/notes/notes'
import { createPerson } from '../instance/users/people'
import { expect, test } from './fixture'

const markup = '"><img src=x onerror=attack()><script>attack()</script>'
const text = `${markup} [a](javascript:attack()) <https://a.example/"onload="attack()> $[bg.color=red;background:url(/attack) x] https://example.com/films/river`

/** What another server could say in the place of every address, name and colour. */
function spoil(value: unknown, key: string, address: string): unknown {
  if (Array.isArray(value))
    return value.map(item => spoil(item, key, address))
  if (value && typeof value === 'object')
    return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, spoil(item, key, address)]))
  if (/url$|^uri$|^icon$|^thumbnail$/i.test(key))
    return address
  if (key === 'themeColor')
    return 'red;background:url(/attack)'
  return value && /^(?:name|title|description|sitename|comment|.*blurhash)$/i.test(key) ? markup : value
}

for (const address of ['javascript:attack()', 'https://a.example/"onerror="attack()"', 'http://[']) {
  test(`nothing of another server's runs in the client: ${address}`, async ({ instance, signIn }) => {
    const { world } = instance
    const eve = createPerson(world, { username: 'eve', name: 'Eve', host: 'far.example', bannerUrl: '/', avatarBlurhash: 'x', instance: { name: 'Far', faviconUrl: '/', themeColor: '#123456' } })
    const fileIds = ['image/svg+xml', 'video/mp4', 'audio/mpeg', 'application/zip']
      .map(type => storeUpload(world, eve, { name: 'File', type, content: new Uint8Array(1), comment: 'A file' }).id)
    const { id } = createNote(world, eve, { text, fileIds })

    const attacks: string[] = []
    const amy = await signIn('amy', { path: '/ofm-cheat-sheet', preferences: { instanceTicker: 'always', disableShowingAnimatedImages: true } })
    await amy.exposeFunction('attack', () => attacks.push(amy.url()))
    await amy.route(/\/api\/(?:notes|users)\/|\/url\?/, async (route) => {
      const response = await route.fetch()
      await route.fulfill({ response, json: spoil(await response.json(), '', address) })
    })

    for (const path of [`/notes/${id}`, '/@eve@far.example']) {
      await amy.goto(path)
      await expect(amy.getByText('onerror=attack()').first()).toBeVisible()
      await expect(amy.locator('video')).toBeVisible()
      const dangers = await amy.evaluate(() => Array.from(document.querySelectorAll('body *'))
        .flatMap(element => Array.from(element.attributes, ({ name, value }) => ({ tag: element.localName, name, value })))
        .filter(({ tag, name, value }) => name.startsWith('on')
          || (name === 'style' && value.includes('url(/attack'))
          || (/^(?:href|src|data|action|srcdoc)$/.test(name) && tag !== 'img' && !/^(?:https?:|[/#]|$)/.test(value))))
      expect(dangers).toEqual([])
    }
    expect(attacks).toEqual([])
  })
}
