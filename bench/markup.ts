/*
 * Times the client's parser in this process, without opening a page. Ordinary posts are compared
 * with markdown-it, while texts of unclosed openings are compared with the same parser on an
 * eighth of the length, which shows how its time grows.
 */
import type { Measure, Result } from './bench'
import MarkdownIt from 'markdown-it'
import { parse } from '@/notes/markup/parser/parse'
import { timesOf } from './bench'

const posts = [
  'Good morning everyone! ☀️ Coffee first, then the world.',
  'lol',
  'Version 2.3 of my little tool is out: https://example.com/releases/2.3 #release #opensource',
  '@amy@far.example I think **that** is exactly what we need, thank you! 😊 :party:',
  'おはようございます。今日はとてもいい天気ですね。散歩に行きませんか？ #散歩 :blobcat:',
  'Сегодня отличная погода, идём гулять в парк. Кто с нами? 🌳 @bob',
  '오늘은 새로운 책을 읽기 시작했어요. https://books.example/view?id=123&lang=ko',
  `Long thoughts on gardening:\n\n> Never water at noon\n\nI disagree. ${'The soil matters more than the hour, and every garden is different. '.repeat(15)}\n\nMore in [my notes](https://garden.example/water). #gardening`,
]

/** Openings that never close: a parser that tries again from each of them takes the square of their number. */
const unclosed = ['[', '<b>[', '$[x2 [', '#(', '[**a ', '<https://', '\\(', '```a\n']

export const posting: Measure = async () => {
  const markdown = new MarkdownIt()
  // Each timing reads the eight posts 100 times, 800 readings in all, as a single one would be too
  // short to time well.
  const readAll = (read: (text: string) => unknown) => () => {
    for (let round = 0; round < 100; round++)
      posts.forEach(read)
  }
  const [client, yardstick] = timesOf(readAll(text => parse(text)), readAll(text => markdown.parse(text, {})))
  return [{ what: 'Reading ordinary posts ÷ markdown-it', client: client!, yardstick, unit: 'ms', most: 1 }]
}

export const hostileTexts: Measure = async () => unclosed.map((opening): Result => {
  // For '$[x2 [' with its 6 characters, 5,334 repeats give 32,004, cut to exactly 32,000.
  const textOf = (length: number) => opening.repeat(Math.ceil(length / opening.length)).slice(0, length)
  const [long, short] = [textOf(32_000), textOf(4_000)]
  const [client, yardstick] = timesOf(() => parse(long), () => parse(short))
  // Eight times the text takes about 8 times as long if the time grows evenly, but 64 times if it
  // grows with the square; 12 tells them apart.
  return { what: `Reading 32,000 characters of ${JSON.stringify(opening)} ÷ 4,000`, client: client!, yardstick, unit: 'ms', most: 12 }
})
