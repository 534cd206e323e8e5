/*
 * Mounts note cards and link cards with objects where texts or counts belong, and checks that no
 * markup from those objects becomes an element. Each kind of object is tried in each place of a
 * note, and the card must still be drawn around it.
 */
import type { Note } from '@/core/api/records/note'
import { mount } from '@vue/test-utils'
import { beforeAll, expect, it, vi } from 'vitest'
import { routes } from '@/app/routes'
import { startMainRouter } from '@/core/router/mainRouter'
import { loadLanguage } from '@/locales/i18n'
import { drawLinkCard } from '../links/drawLinkCard'
import { noteFixture, userFixture } from './noteFixture'
import OvNote from './OvNote.vue'

// The promise is returned so that the tests wait for it: until then `i18n` holds no texts.
beforeAll(() => {
  startMainRouter(routes)
  return loadLanguage('en-US')
})

/**
 * The class makes it easy to find: an element with it exists only if this string was read as HTML.
 */
const attack = '<b class="attack">x</b>'
/**
 * Vue takes an object with `__v_isVNode` for a finished node and would render it, `innerHTML`
 * included.
 */
const element = { __v_isVNode: true, type: 'p', props: { innerHTML: attack }, children: null, shapeFlag: 1 }

/** What could stand in an answer where a text belongs. Vue draws each of them as more than a text. */
const records = { attributes: { innerHTML: attack }, element, elements: [element] } as unknown as Record<string, string & number>

const user = userFixture({ host: 'far.example' })
/**
 * Each entry puts the object into one field. The type `string & number` lets the same object stand
 * for a text and for a count.
 */
const fieldsWith: Record<string, (hostile: string & number) => Partial<Note>> = {
  'the text': text => ({ text }),
  'the warning': cw => ({ cw }),
  'the author’s name': name => ({ user: { ...user, name } }),
  'the author’s handle': username => ({ user: { ...user, username } }),
  'the author’s host': host => ({ user: { ...user, host }, text: '@bob' }),
  'the instance’s name': name => ({ user: { ...user, instance: { name, faviconUrl: null, themeColor: null } } }),
  'the time': createdAt => ({ createdAt }),
  'the client’s name': pruffoFor => ({ pruffoFor }),
  'the channel’s name': name => ({ channel: { id: 'c1', name } as Note['channel'] }),
  'a count of reactions': count => ({ reactions: { '⭐': count } }),
  'the count of replies': repliesCount => ({ repliesCount }),
  'the count of echoes': renoteCount => ({ renoteCount }),
  'the text of a quoted note': text => ({ text: '', renote: noteFixture({ text }) }),
  'the name of who echoed it': name => ({ user: { ...user, name }, renote: noteFixture() }),
}
/**
 * The fields come last, so they replace `Hello` or the plain user where they name the same key. 14
 * places with 3 kinds make 42 cards.
 */
const cases = Object.entries(fieldsWith).flatMap(([place, fields]) =>
  Object.entries(records).map(([kind, record]) => ({ place, kind, note: noteFixture({ text: 'Hello', user, ...fields(record) }) })))

it.each(cases)('draws a card that has $kind as $place', async ({ note }) => {
  const card = mount(OvNote, { props: { note } })
  // Some of its parts are loaded first.
  await vi.dynamicImportSettled()
  expect(card.find('.attack').exists()).toBe(false)
  // A card that failed to draw would pass the check above, too; its buttons prove that it's there.
  expect(card.findAll('.note-buttons button').length).toBeGreaterThan(3)
})

it.each(Object.values(records))('draws a link whose page gives %o for texts', (record) => {
  const summary = { url: '', title: record, description: record, sitename: record, icon: null, thumbnail: null, player: null }
  const card = mount(() => drawLinkCard({ link: new URL('https://example.com'), summary: summary as never }))
  // As above, the second check makes sure that there's a card at all.
  expect(card.find('.attack').exists()).toBe(false)
  expect(card.find('strong').exists()).toBe(true)
})
