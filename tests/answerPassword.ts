import type { Page } from '@playwright/test'
import { expect } from './fixture'

/** Types into a dialog that asks for a password, by its title. */
export async function answerPassword(page: Page, password: string, title = 'Password') {
  const field = page.getByRole('dialog', { name: title, exact: true }).locator('input')
  await field.fill(password)
  await field.press('Enter')
  await expect(field).toBeHidden()
}
