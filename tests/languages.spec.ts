import type { Page } from '@playwright/test'
import { expect, test } from './fixture'

const catalogue = /\/assets\/((?:en-US|de|da)-[^/]+)\.js$/

/** The catalogues that the page fetched since its navigation. */
function fetched(page: Page) {
  return page.evaluate(pattern => performance.getEntriesByType('resource')
    .map(({ name }) => name.match(new RegExp(pattern))?.[1]?.split('-')[0])
    .filter(Boolean), catalogue.source)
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
  await page.route('**/assets/de-*.js', route => route.abort())
  await page.reload()
  await expect(page.getByRole('link', { name: 'Notifications' })).toBeVisible()
  await expect(page.locator('html')).toHaveAttribute('lang', 'en-US')
})
