import { expect, it } from 'vitest'
import { cssUrl } from './cssUrl'

it.each([
  ['https://example.com/a b.png', 'url("https://example.com/a%20b.png")'],
  ['https://example.com/?q=")}*{color:red', 'url("https://example.com/?q=%22)}*{color:red")'],
  ['https://example.com/#a\\"', 'url("https://example.com/#a%5C%22")'],
  ['javascript:alert(1)', undefined],
  [null, undefined],
])('quotes %j', (address, value) => {
  expect(cssUrl(address)).toBe(value)
})
