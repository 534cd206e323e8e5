/*
 * Shows that hand-written text may have bare names, trailing commas and comments, and that empty,
 * malformed or non-finite input throws.
 */
import { expect, it } from 'vitest'
import { parseValue, textOfValue } from './registryValues'

it('reads what people write by hand', () => {
  expect(parseValue('{ menu: ["a", "-",], /* none */ }')).toEqual({ menu: ['a', '-'] })
  expect(textOfValue({ menu: ['a'] })).toBe('{\n\tmenu: [\n\t\t\'a\',\n\t],\n}')
})

it.each(['', 'no value', '[1, Infinity]', '{ a: NaN }'])('refuses %j', text => expect(() => parseValue(text)).toThrow())
