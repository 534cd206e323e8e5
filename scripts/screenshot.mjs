// `node --import tsx scripts/screenshot.mjs` takes the picture of the built client that the README shows.
import { writeFileSync } from 'node:fs'
import { chromium } from '@playwright/test'
import { startInstance } from '../instance/index.ts'
import { findChromium } from './chromium.mjs'

/**
 * Both photographs share this instance and this browser, so they are closed only at the very end.
 */
const instance = await startInstance({ sample: true })
const browser = await chromium.launch({ executablePath: findChromium() })

async function photograph(path, username, options) {
  const { user, credential } = instance.signIn(username)
  // The page finds this account in its localStorage from the first script on, so no sign-in form
  // has to be filled. The storage belongs to one origin, which must be the instance's own.
  const account = { ...user, token: credential, instanceUrl: instance.url }
  const context = await browser.newContext({
    locale: 'en-US',
    ...options,
    storageState: { cookies: [], origins: [{ origin: instance.url, localStorage: [{ name: 'account', value: JSON.stringify(account) }] }] },
  })
  const page = await context.newPage()
  await page.goto(instance.url + path, { waitUntil: 'networkidle' })
  // Pictures fade in from their placeholders.
  await page.waitForTimeout(2000)
  const picture = await page.screenshot()
  // Each picture has its own context, so neither account nor colour scheme carries over to the
  // next.
  await context.close()
  return `data:image/png;base64,${picture.toString('base64')}`
}

const desktop = await photograph('/', 'mira', { viewport: { width: 1280, height: 820 }, colorScheme: 'light' })
/**
 * At a scale of 1 the picture is 375 × 740 pixels. The style below shows it 640 high, so about 324
 * wide, plus the border.
 */
const phone = await photograph('/@noor', 'mira', { viewport: { width: 375, height: 740 }, colorScheme: 'dark', hasTouch: true, isMobile: true, deviceScaleFactor: 1 })

const page = await browser.newPage({ viewport: { width: 1440, height: 900 } })
// Both pictures are embedded as data URLs, so the page needs no server to show them.
await page.setContent(`
  <style>
    body { margin: 0; height: 900px; background: linear-gradient(135deg, #ffe3ea, #dfe3ff) }
    img { position: absolute; border-radius: 12px; box-shadow: 0 20px 60px #3c2a5040 }
    .desktop { left: 40px; top: 40px; width: 1240px }
    .phone { right: 40px; bottom: 30px; height: 640px; border-radius: 32px; border: 8px solid #222 }
  </style>
  <img class="desktop" src="${desktop}"><img class="phone" src="${phone}">`)
const whole = `data:image/png;base64,${(await page.screenshot()).toString('base64')}`
/**
 * Playwright's screenshot is a PNG, so the page paints it onto a canvas once more to get a WebP.
 * The function runs in the browser and can't see whole, which is why it's handed over as an
 * argument. The canvas has the size of the viewport, so nothing is scaled.
 */
const small = await page.evaluate(async (url) => {
  const image = new Image()
  image.src = url
  await image.decode()
  const canvas = Object.assign(document.createElement('canvas'), { width: 1440, height: 900 })
  canvas.getContext('2d').drawImage(image, 0, 0)
  return canvas.toDataURL('image/webp', 0.8)
}, whole)
writeFileSync('readme/client.webp', Buffer.from(small.split(',')[1], 'base64'))

await browser.close()
await instance.close()
