/*
 * Runs notes and mute rules through checkWordMute: the words of a list must all occur, in the same
 * case, while a string counts only as a pattern between slashes.
 */
import { expect, it } from 'vitest'
import { noteFixture } from './noteFixture'
import { checkWordMute } from './wordMute'

it.each([
  ['words in the warning and inside other words', { cw: 'cat', text: 'a hotdog' }, [['cat', 'dog']], true],
  ['words in another case', { text: 'Cat and Dog' }, [['cat', 'dog']], false],
  ['one of two words', { text: 'cat' }, [['cat', 'dog']], false],
  ['a line of blanks', { text: 'cat' }, [['', '']], false],
  ['a pattern with a flag', { text: 'CAT' }, ['/cat/i'], true],
  ['a pattern with slashes', { text: 'a/b' }, ['/a/b/'], true],
  ['a pattern that goes on where it stopped', { text: 'cat' }, ['/nothing/g', '/cat/g'], true],
  ['a pattern that is none', { text: '[cat' }, ['/[cat/', '/cat/wrong'], false],
  ['a text without slashes', { text: 'cat' }, ['cat', '//'], false],
  ['a note without text', {}, ['/^/'], false],
  ['an own note', { userId: 'me', text: 'cat' }, [['cat']], false],
])('mutes %s', (_, fields, mutedWords, isMuted) => {
  // Compiled patterns are kept between calls. After `/cat/g` has matched `cat`, its lastIndex is
  // 3, so the second round would find nothing if that weren't set back.
  const note = noteFixture(fields)
  for (const time of ['first', 'second'])
    expect(checkWordMute(note, { id: 'me' }, mutedWords), time).toBe(isMuted)
})
