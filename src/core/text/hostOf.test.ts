/*
 * Checks that a pasted address or handle gives its lower-case host with any port, and that other
 * text comes back trimmed.
 */
import { expect, it } from 'vitest'
import { hostOf } from './hostOf'

it.each([
  ['far.example', 'far.example'],
  [' https://Far.example/ ', 'far.example'],
  ['far.example/about?x', 'far.example'],
  ['@bob@far.example', 'far.example'],
  ['far.example:3000', 'far.example:3000'],
  ['', ''],
  ['no host', 'no host'],
])('takes %j for %j', (text, host) => expect(hostOf(text)).toBe(host))
