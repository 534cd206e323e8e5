/*
 * Measures what somebody without an account meets: the welcome page's wall of cards, its movement,
 * and the sign-in form. Pages open signed in, so each measure first clears local storage on a bare
 * page of the same origin and only then goes to the real one. The wall is set against its own
 * first cards, the movement and the form against bare pages. Those bare pages share the visitor's
 * browser context and close along with it.
 */
import type { Page } from '@playwright/test'
import type { Bench, Measure, OpenPage } from './bench'
import { busyTime, inTurn, median } from './bench'

const span = 5000
const cards = 250

async function openAsVisitor({ open }: Bench): Promise<OpenPage> {
  const visitor = await open('/bare.html')
  await visitor.page.evaluate(() => localStorage.clear())
  await visitor.page.goto('/')
  return visitor
}

/** Waits until so many cards stand on the welcome page's wall; gives their number. */
async function cardsOf({ page }: OpenPage, count: number): Promise<number> {
  const shown = await page.waitForFunction((count) => {
    const shown = document.querySelectorAll('.wall .place > *').length
    // Gives `false` while there are too few cards, which keeps the waiting going, and otherwise
    // their number, which may be higher than the one asked for.
    return shown >= count && shown
  }, count, { timeout: 60_000 })
  return await shown.jsonValue() as number
}

/** Most cards show a note that stands there already: they cost less than the first ones. */
export const welcomeWall: Measure = async (bench) => {
  const visitor = await openAsVisitor(bench)
  const first = await cardsOf(visitor, 1)
  let last = first
  // `busyTime` gives back only the time, so the number of cards leaves through `last`.
  const early = await busyTime(visitor, async () => last = await cardsOf(visitor, 20))
  const late = await busyTime(visitor, () => cardsOf(visitor, cards))
  await visitor.close()
  // The yardstick is the early cost of one card, times 250. If the count went from 5 to 20 in 30
  // ms, one card took 2 ms and the yardstick is 500 ms. The cards that stood there before the
  // first count are in neither time.
  return [{
    what: `${cards} cards of the welcome wall ÷ ${cards} times one`,
    client: early + late,
    yardstick: cards * early / (last - first),
    unit: 'ms',
    most: 1,
  }]
}

/** The welcome page's moving wall. */
export const movingWall: Measure = async (bench) => {
  const { open } = bench
  const visitor = await openAsVisitor(bench)
  const { page } = visitor
  await cardsOf(visitor, 200)

  // The cards are still on their way in.
  await page.waitForTimeout(1000)
  const bare = await open('/bare.html', { from: visitor })
  await bare.page.setContent(`
    <style>@keyframes climb { to { transform: rotate(-15deg) translateY(-33%) } }</style>
    <div style="position: absolute; width: 140%; height: 300vh; background: pink; animation: climb 60s linear infinite"></div>`)

  const moving = await inTurn(2, () => frames(page), () => frames(bare.page))
  await visitor.close()
  return [{ what: 'Frames with the welcome wall ÷ a plain moving box', ...moving, unit: '', least: 0.8 }]
}

/**
 * From a key to its painted letter. Without blurred backgrounds: no graphics card draws them here, and that would hide
 * what the form itself costs.
 */
export const signInForm: Measure = async ({ open }) => {
  const visitor = await open('/bare.html')
  const { page } = visitor
  await page.evaluate(() => {
    localStorage.clear()
    // This has to follow the clearing, which removes the sign-in and the settings together.
    localStorage.setItem('panvex::base', JSON.stringify({ useBlurEffect: false, useBlurEffectForModal: false }))
  })
  await page.goto('/@person1')
  await page.getByRole('button', { name: 'Sign In' }).click()
  const bare = await open('/bare.html', { from: visitor })
  await bare.page.setContent('<input>')
  const letters = await inTurn(3, () => typing(page, 'form input'), () => typing(bare.page, 'input'))
  await visitor.close()
  return [{ what: 'A letter in the sign-in form ÷ in a bare field', ...letters, unit: 'ms', most: 1.5 }]
}

async function frames(page: Page): Promise<number> {
  // Both pages share a window, and a page in the background may get no frames, so each comes to
  // the front before its turn.
  await page.bringToFront()
  return page.evaluate(span => new Promise<number>((resolve) => {
    const end = performance.now() + span
    let count = 0
    // `requestAnimationFrame` returns a number other than zero, so the count goes up with each
    // frame asked for. At 60 frames a second, a span of 5,000 ms gives about 300.
    const next = () => performance.now() < end ? requestAnimationFrame(next) && count++ : resolve(count)
    next()
  }), span)
}

async function typing(page: Page, selector: string): Promise<number> {
  await page.bringToFront()
  const field = page.locator(selector).first()
  await field.fill('')
  await field.evaluate((input: HTMLInputElement) => {
    const times = (globalThis as any).times = [] as number[]
    input.onkeydown = () => {
      // Each key keeps a start of its own, so a slow letter isn't mixed up with the next key.
      const start = performance.now()
      requestAnimationFrame(() => setTimeout(() => times.push(performance.now() - start)))
    }
  })
  const text = 'otters_like_tea'
  await field.pressSequentially(text, { delay: 30 })
  // The last times come in a frame and a timer after their keys, so the typing can be over before
  // the list is full. It must hold 15 entries, one for each character, before the median is taken.
  await page.waitForFunction(count => (globalThis as any).times.length === count, text.length)
  return median(await page.evaluate(() => (globalThis as any).times))
}
