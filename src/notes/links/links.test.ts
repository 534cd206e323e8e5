/*
 * Checks which addresses of a text get a preview card, and which of them `embedOf` turns into an
 * embedded player or post rather than leaving undefined.
 */
import { expect, it } from 'vitest'
import { parse } from '../markup/parser/parse'
import { extractLinkUrls } from './extractLinkUrls'
import { embedOf } from './linkEmbed'

/**
 * Three of these addresses differ only in what follows the `#`, one being bold and one quoted, so
 * they count as one page.
 */
const text = 'https://a.example/#1 **https://a.example/#2** [b](https://b.example) ?[c](https://c.example)\n> https://a.example/'

it('previews each page once, as it was linked first, and silent links not at all', () => {
  expect(extractLinkUrls(parse(text))).toEqual(['https://a.example/#1', 'https://b.example'])
  expect(extractLinkUrls(parse(text), false)).toEqual(['https://a.example/#1', 'https://b.example', 'https://c.example'])
})

it.each([
  ['https://open.spotify.com/track/abc?si=1', { type: 'spotify', src: 'https://open.spotify.com/embed/track/abc' }],
  ['https://open.spotify.com/search', undefined],
  ['https://x.com/amy/status/123/photo/1', { type: 'status', id: '123' }],
  ['https://twitter.com.evil.example/amy/status/123', undefined],
])('recognises %s', (url, embed) => {
  expect(embedOf(new URL(url))).toEqual(embed)
})
