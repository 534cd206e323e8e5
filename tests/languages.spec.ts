/*
 * Tries in a browser which language the client speaks and which locale files it fetches for that.
 * The first tests compare visible texts, the lang of the html element and the files loaded since
 * the last navigation. The others answer the request for English with a file made of its own keys
 * in wide letters, so that English words left on the screen must come from elsewhere. The page is
 * reloaded once that answer is in place.
 */
import type { Page } from '@playwright/test'
import english from '../src/locales/en-US'
import { expect, test } from './fixture'

/**
 * Captures de-Ab12 from /assets/de-Ab12.js. What follows the first hyphen is cut off later, so
 * German is listed as de and English as en, without its region.
 */
const catalogue = /\/assets\/((?:en-US|de|da)-[^/]+)\.js$/

/** The languages that the page fetched since its navigation. */
function fetched(page: Page) {
  // The function runs inside the page, where catalogue isn't in scope, so the pattern goes along
  // as an argument. Resource entries belong to one document and begin anew with each navigation.
  return page.evaluate(pattern => [...new Set(performance.getEntriesByType('resource')
    .flatMap(({ name }) => name.match(new RegExp(pattern))?.[1]?.split('-')[0] ?? []))], catalogue.source)
}

test('a new visitor begins in the language of the browser', async ({ visit }) => {
  const german = await visit({ locale: 'de-AT' })
  await expect(german.getByRole('button', { name: 'Anmelden' }).first()).toBeVisible()
  await expect(german.locator('html')).toHaveAttribute('lang', 'de')
  const danish = await visit({ locale: 'da-DK' })
  await expect(danish.getByRole('button', { name: 'Sign In' }).first()).toBeVisible()
  await expect(danish.locator('html')).toHaveAttribute('lang', 'en-US')
})

test('a chosen language is there at each start, and no other is fetched', async ({ signIn }) => {
  const page = await signIn('amy', { path: '/settings/general' })
  await page.getByRole('combobox', { name: 'User interface language' }).press('Enter')
  await page.getByRole('menuitem', { name: 'Deutsch' }).click()
  await page.getByRole('button', { name: 'OK' }).click()
  await expect(page.getByRole('combobox', { name: 'Sprache der Benutzeroberfläche' })).toHaveValue('de')
  // Had the client switched languages without loading the page anew, the English file from before
  // would still be listed.
  expect(await fetched(page)).toEqual(['de'])
  await page.goto('/')
  await expect(page.getByRole('link', { name: 'Benachrichtigungen' })).toBeVisible()
  expect(await fetched(page)).toEqual(['de'])
})

test('somebody who never chose a language gets that of the last start at once', async ({ signIn }) => {
  const page = await signIn('amy', { locale: 'de-DE' })
  await expect(page.getByRole('link', { name: 'Benachrichtigungen' })).toBeVisible()
  await page.reload()
  await expect(page.getByRole('link', { name: 'Benachrichtigungen' })).toBeVisible()
  expect(await fetched(page)).toEqual(['de'])
})

test('the client starts in English when its language can\'t be fetched', async ({ signIn }) => {
  const page = await signIn('amy', { locale: 'de-DE' })
  await expect(page.getByRole('link', { name: 'Benachrichtigungen' })).toBeVisible()
  // Set after a start that worked, so that it's the reload that meets the failure.
  await page.route('**/assets/de-*.js', route => route.abort())
  await page.reload()
  await expect(page.getByRole('link', { name: 'Notifications' })).toBeVisible()
  await expect(page.locator('html')).toHaveAttribute('lang', 'en-US')
})

interface Texts { [key: string]: string | Texts }

/** In letters that no English word has. */
const wide = (key: string) => key.replace(/\w/g, letter => String.fromCodePoint(letter.codePointAt(0)! + 0xFEE0))

/** A language whose texts are their keys. */
function keysAsTexts(texts: Texts): Texts {
  // 0xFEE0 lifts a (0x61) to its full-width form at 0xFF41. Under the key hello, 'Hi {name}'
  // becomes the wide hello followed by {name}: placeholders stay, so that values can still be
  // filled in. Nested groups keep their own keys.
  return Object.fromEntries(Object.entries(texts).map(([key, text]) =>
    [key, typeof text === 'string' ? [wide(key), ...text.match(/\{\w+\}/g) ?? []].join(' ') : keysAsTexts(text)]))
}

/**
 * Parts of a pattern rather than plain texts, as the port in the last one shows. A text has to
 * consist of one of them entirely: 'SMS' is let through, 'SMS code' isn't.
 */
const names = ['API', 'Webhook', 'Twitter', 'WhatsApp', 'Telegram', 'SMS', '@localhost:\\d+']

/** What stands on the screen, or is said of it, in English letters. */
async function englishOn(page: Page): Promise<string[]> {
  await page.waitForLoadState('networkidle')
  // Takes an element's own text nodes only, otherwise its ancestors would report the same words
  // again.
  const texts = await page.evaluate(() => [...document.querySelectorAll('body *')].filter(element => element.checkVisibility()).flatMap(element => [
    ...[...element.childNodes].filter(node => node.nodeType === Node.TEXT_NODE).map(node => node.textContent),
    ...['alt', 'aria-label', 'placeholder', 'title'].map(name => element.getAttribute(name)),
  ]))
  return texts.filter(text => text && /[a-z]{2}/i.test(text) && !new RegExp(`^\\s*(?:${names.join('|')})\\s*$`).test(text)) as string[]
}

test.describe('in a made-up language', () => {
  // What the server's data brings to the screen is searched as well, so names and texts here have
  // no Latin letters and usernames are digits.
  test.use({ instanceOptions: { meta: { name: '家' } } })

  // Dates have no English words there, either.
  const device = { locale: 'ja-JP', stored: { lang: 'en-US' } }

  // The route belongs to one page and outlasts its navigations, so the member's page and the
  // visitor's each need this call once.
  async function speak(page: Page) {
    const texts = JSON.stringify(keysAsTexts(english))
    await page.route('**/assets/en-US-*.js', route => route.fulfill({ contentType: 'text/javascript', body: `export default ${texts}` }))
    await page.reload()
  }

  test('no English word is left on the main screens', async ({ instance, signIn }) => {
    instance.addUser({ username: '22', name: 'Ёж' })
    const note = instance.addNote({ by: '22', text: 'Привет' })
    const page = await signIn('11', { profile: { name: 'Лиса' }, ...device })
    await speak(page)
    for (const path of ['/', `/notes/${note.id}`, '/my/notifications', '/@22', '/my/messaging', '/my/messaging/22', '/my/drive', '/explore', '/search?q=1', '/settings', '/invite-friends']) {
      await page.goto(path)
      expect(await englishOn(page), path).toEqual([])
    }
  })

  test('nor in their menus and dialogs', async ({ instance, signIn, visit }) => {
    instance.addNote({ by: instance.addUser({ username: '22', name: 'Ёж' }).user.username, text: 'Привет' })
    const page = await signIn('11', { profile: { name: 'Лиса' }, ...device })
    await speak(page)
    const popup = page.locator('.modal')
    for (const key of ['account', 'search', 'more', 'note', 'reply', 'renote']) {
      // Names match as parts by default, and note is also the end of renote.
      await page.getByRole('button', { name: wide(key), exact: true }).first().click()
      // englishOn() looks once and doesn't retry, so the popup has to be there before.
      await expect(popup).toHaveCount(1)
      expect(await englishOn(page), key).toEqual([])
      await page.keyboard.press('Escape')
      await expect(popup).toHaveCount(0)
    }
    await page.getByRole('article').getByRole('button', { name: wide('more') }).click()
    await expect(popup).toHaveCount(1)
    expect(await englishOn(page)).toEqual([])
    await page.goto('/my/messaging')
    await page.getByRole('button', { name: wide('newConversation') }).click()
    await expect(popup).toHaveCount(1)
    expect(await englishOn(page)).toEqual([])

    const visitor = await visit(device)
    await speak(visitor)
    for (const key of ['login', 'signup']) {
      await visitor.getByRole('button', { name: wide(key) }).click()
      await expect(visitor.getByRole('dialog')).toBeVisible()
      expect(await englishOn(visitor)).toEqual([])
      await visitor.reload()
    }
  })
})
