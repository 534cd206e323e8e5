/*
 * Checks decoding and encoding of bytes, odd input included.
 */
import { expect, it } from 'vitest'
import { bytesToHex, bytesToString, decodeToBytes } from './bytes'

// `Ā` has code 256, which wraps to 0 in a byte; `zz` parses to NaN, stored as 0.
it.each([
  ['abĀ', 'ascii', [97, 98, 0]],
  ['-_-_', 'base64', [251, 255, 191]],
  ['YQ', 'base64', [97]],
  ['0a1', 'hex', [10, 1]],
  ['zz0f', 'hex', [0, 15]],
  ['', 'hex', []],
] as const)('reads %j as %s', (text, encoding, bytes) => {
  expect([...decodeToBytes(text, encoding)]).toEqual(bytes)
})

it('writes bytes as text', () => {
  const bytes = Uint8Array.of(0, 15, 255)
  expect(bytesToHex(bytes)).toBe('000fff')
  expect(bytesToHex(bytes.buffer)).toBe('000fff')
  expect(bytesToString(bytes)).toBe('\0\x0F\xFF')
})
