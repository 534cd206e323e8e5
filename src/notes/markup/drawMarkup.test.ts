import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { routes } from '@/app/routes'
import { host, instanceUrl } from '@/core/instance/address'
import { startMainRouter } from '@/core/router/mainRouter'
import { $store } from '@/core/stores/preferences'
import { isTextCutKey } from './beginningOf'
import Ofm from './OvOrvaneFlavoredMarkdown'

startMainRouter(routes)

const draw = (text: string, props = {}) => mount(Ofm, { props: { text, ...props } })

enableAutoUnmount(afterEach)

let lessMotion = false
beforeEach(() => {
  lessMotion = false
  // Reads `lessMotion` when asked, not when set up, so a test can change it right before drawing.
  vi.spyOn(globalThis, 'matchMedia').mockImplementation(() => ({ matches: lessMotion }) as MediaQueryList)
  $store.set('animatedOfm', true)
})

// A speed counts only as digits and dots followed by `s`; `5` and a bare `speed` fall back to
// jelly's own 1s. Where both axes are given, x wins.
it.each([
  ['$[jelly.speed=5s a]', 'ofm-rubberBand 5s linear infinite both'],
  ['$[jelly.speed=5 a]', 'ofm-rubberBand 1s linear infinite both'],
  ['$[jelly.speed a]', 'ofm-rubberBand 1s linear infinite both'],
  ['$[spin.x,left a]', 'ofm-spinX 1.5s linear infinite'],
  ['$[spin.y,x a]', 'ofm-spinX 1.5s linear infinite'],
])('animates %s', (text, animation) => {
  // The outer span is the markup itself, the inner one belongs to the function.
  expect(draw(text).get('span span').attributes('style')).toContain(animation)
})

// `parseInt` cuts 45.5 to 45, and a 0 is falsy and becomes the default of 90. Of several fonts the
// first in the list of known fonts wins, not the first typed.
it.each([
  ['$[rotate.deg=0 a]', 'rotate(90deg)'],
  ['$[rotate.deg=45.5 a]', 'rotate(45deg)'],
  ['$[rotate.x,deg=-30 a]', 'perspective(128px) rotateX(-30deg)'],
  ['$[flip.h,v a]', 'scale(-1, -1)'],
  ['$[font.math,serif a]', 'font-family: serif'],
])('styles %s', (text, style) => {
  expect(draw(text).get('span span').attributes('style')).toContain(style)
})

// `constructor` would be found on a plain object, but a Map knows only its own keys. `font` is
// known, yet has no look without the name of a font.
it('shows functions that it doesn’t know as typed, without their arguments', () => {
  expect(draw('$[constructor.a=1 x] $[font y] $[nothing **z**]').text()).toBe('$[constructor x] $[font y] $[nothing z]')
})

// `tada` goes on under reduced motion because it heeds only the preference; once that is off too,
// its class remains without the animation.
it('stands still when the reader or the device wants it so, except for what keeps its size', () => {
  lessMotion = true
  expect(draw('$[spin a]').html()).not.toContain('animation')
  expect(draw('$[tada a]').html()).toContain('tada 1s')
  $store.set('animatedOfm', false)
  expect(draw('$[tada a]').html()).toContain('ofm-tada')
  expect(draw('$[tada a]').html()).not.toContain('animation')
  expect(draw('$[sparkle a]').text()).toBe('a')
})

it('draws again when moving texts are switched off, and when a long text is unfolded', async () => {
  const isCut = ref(true)
  const wrapper = mount(Ofm, {
    props: { text: `$[spin a]${'b'.repeat(5000)}` },
    global: { provide: { [isTextCutKey as symbol]: isCut } },
  })
  expect(wrapper.html()).toContain('animation')
  // The spin takes 5 of the 3000 and its letter 1, which leaves 2994 for the b's: 2995 characters
  // are shown. Unfolded, it is 1 + 5000.
  expect(wrapper.text().length).toBeLessThan(5000)
  $store.set('animatedOfm', false)
  isCut.value = false
  await nextTick()
  expect(wrapper.html()).not.toContain('animation')
  expect(wrapper.text()).toHaveLength(5001)
})

it('sends mentions without a host to the server of the author', () => {
  const links = (author?: { host: string | null }) => draw('@amy @bob@far.example', { author }).findAll('a').map(link => link.attributes('href'))
  expect(links()).toEqual(['/@amy', '/@bob@far.example'])
  expect(links({ host: 'near.example' })).toEqual(['/@amy@near.example', '/@bob@far.example'])
})

it('leads hashtags to notes or to the explore page', () => {
  expect(draw('#a&b').get('a').attributes('href')).toBe('/tags/a%26b')
  expect(draw('#a&b', { isNote: false }).get('a').attributes('href')).toBe('/explore/tags/a%26b')
})

it('offers to search for what a line asks', async () => {
  const box = draw('fresh bread search')
  // The search line is an async component, so its text and link don't exist right after mounting.
  await vi.dynamicImportSettled()
  expect(box.text()).toContain('fresh bread')
  expect(box.get('a').attributes('href')).toBe('/search?q=fresh%20bread')
})

// Only the shown text is decoded, never the `href`. An address that merely begins like the
// instance's, here with a 1 appended, counts as outside. The lone `%` in the last path can't be
// decoded, so that path is shown as it is.
it.each([
  [`${instanceUrl}/notes/what%3F?a=%20#b`, '/notes/what%3F?a=%20#b', 'notes/what??a= #b'],
  [instanceUrl, '/', host.replace(/:\d+$/, '')],
  [`${instanceUrl}1/notes/1`, `${instanceUrl}1/notes/1`, `${instanceUrl}1/notes/1`],
  ['https://xn--bcher-kva.example:8443/a%20b%', 'https://xn--bcher-kva.example:8443/a%20b%', 'https://bücher.example:8443/a%20b%'],
])('shows the address %s', async (url, href, text) => {
  const link = draw(url).get('a')
  await vi.dynamicImportSettled()
  expect(link.attributes('href')).toBe(href)
  expect(link.text()).toBe(text)
})

it('never makes a link of an address that runs something', () => {
  // The address is set as the value of an attribute, so a quote in it can't begin another
  // attribute.
  expect(draw('[a](<https://x"onclick=alert(1)>)').get('a').attributes()).not.toHaveProperty('onclick')
  expect(draw('<https://:a>').find('a').exists()).toBe(false)
})

it('shows names on one line, with nothing but emoji drawn', () => {
  const wrapper = draw('a\n**b** 🍮 :c: :d:', { plain: true, customEmojis: [{ name: 'c', url: 'https://c.example/c.png' }] })
  // The three spaces in a row stood around the two emoji, which are images and add no text. `:d:`
  // isn't among the given emoji and stays as typed.
  expect(wrapper.text()).toBe('a **b**   :d:')
  expect(wrapper.findAll('img').map(image => image.attributes('alt'))).toEqual(['🍮', ':c:'])
})

it('keeps line breaks', () => {
  expect(draw('a\r\nb\n\nc').html()).toContain('a<br>b<br><br>c')
})
