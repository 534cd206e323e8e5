/*
 * Checks how a text gets from its key to the screen: the lookup and filling by `Translator`, the
 * component that draws slots into a sentence, and the choice of a language for a device.
 */
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { h } from 'vue'
import { matchLanguage } from './catalogues'
import I18n from './I18n.vue'
import { fill, Translator } from './translator'

/**
 * `t` works without its object because the constructor binds it.
 */
const { t } = new Translator({
  save: 'Save',
  monthAndDay: '{month}/{day}',
  _ago: { hoursAgo: '{n}h ago' },
})

it('fills the markers, character for character', () => {
  // As a plain replacement string, `$&` would put the marker itself back; `fill` replaces through
  // a function, so it stays as written.
  expect(t('monthAndDay', { month: 3, day: '$&' })).toBe('3/$&')
  // `m` has no marker in the sentence and is passed over.
  expect(t('_ago.hoursAgo', { n: 2, m: 5 })).toBe('2h ago')
  expect(t('save', {})).toBe('Save')
})

it('lets no name turn the sentence around it, and adds nothing to what people copy', () => {
  // U+2068 and U+2069 enclose a stretch whose direction doesn't affect its surroundings.
  expect(t('_ago.hoursAgo', { n: 'דנה' })).toBe('\u2068דנה\u2069h ago')
  expect(fill('{name} and {other}', { name: 'Amy', other: 'דנה' })).toBe('Amy and \u2068דנה\u2069')
  // No letter stands before the name, so the sentence counts too, and its Arabic letters get even
  // `Amy` enclosed.
  expect(fill('{name} يتابعك', { name: 'Amy' })).toBe('\u2068Amy\u2069 يتابعك')
  // Letters come before this marker, so only `x7` itself is looked at. It stays bare, and no
  // invisible characters are copied with it.
  expect(fill('كلمة السر «{password}»', { password: 'x7' })).toBe('كلمة السر «x7»')
})

it('gives the key, with a warning, where a text can\'t be made', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const missing = (key: string) => key as 'save'
  // Without values, a missing last name just gives `undefined`; `_none.text` below throws, as it
  // reads on from `undefined`.
  expect(t(missing('other'))).toBeUndefined()
  expect(warn).not.toHaveBeenCalled()
  for (const [key, values] of [['_none.text', undefined], ['other', { n: 1 }], ['_ago', { n: 1 }]] as const)
    expect(t(missing(key), values)).toBe(key)
  expect(warn.mock.calls).toEqual(['_none.text', 'other', '_ago'].map(key => [`missing localization '${key}'`]))
})

it('draws slots in the place of placeholders', () => {
  const html = (props: { src: string, tag?: string, textTag?: string }, slots = {}) => mount(I18n, { props, slots }).html({ raw: true }).replace(/<!--.*?-->/g, '')
  expect(html({ src: 'I agree to {0}' }, { 0: () => h('a', 'the terms') })).toBe('<span>I agree to <a>the terms</a></span>')
  expect(html({ src: '{n} users <b>', tag: 'p', textTag: 'i' }, { n: () => '7' })).toBe('<p>7<i> users &lt;b&gt;</i></p>')
})

// `de-AT` and `de-DE` both expand to `de-Latn`. `JA-ks` is found by its spelling, regardless of
// case, before scripts are compared.
it.each([
  ['de-AT', 'de-DE'],
  ['JA-ks', 'ja-KS'],
  ['ja', 'ja-JP'],
  ['tlh', 'en-US'],
])('speaks to %s in %s', (code, chosen) => {
  expect(matchLanguage(code, ['en-US', 'de-DE', 'ja-JP', 'ja-KS'])).toBe(chosen)
})

// These run against the real catalogues. `zh-HK` expands to the script `Hant`, as `zh-TW` does,
// while `zh-SG` shares `Hans` with `zh-CN`. `Intl.Locale` throws on `not_a_code`, which ends in
// English.
it.each([
  ['en-GB', 'en-US'],
  ['de-CH', 'de'],
  ['ja', 'ja-JP'],
  ['zh', 'zh-CN'],
  ['zh-SG', 'zh-CN'],
  ['zh-HK', 'zh-TW'],
  ['zh-Hant', 'zh-TW'],
  // Hardly anything is in Danish yet.
  ['da', 'en-US'],
  ['not_a_code', 'en-US'],
])('meets a device set to %s in %s', (code, chosen) => {
  expect(matchLanguage(code)).toBe(chosen)
})
