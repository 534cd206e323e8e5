import { expect, test } from './fixture'

test('the client starts for a visitor and for somebody signed in', async ({ visit, signIn }) => {
  for (const page of [await visit(), await signIn('amy')])
    await expect(page).toHaveTitle(/Pruffo/)
})
