import { Buffer } from 'node:buffer'
import { createHash, createHmac, randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'

/** Credentials are random enough for a plain hash; passwords aren't. */
export function hashOfCredential(credential: string): string {
  return createHash('sha256').update(credential).digest('hex')
}

export function randomText(bytes = 16): string {
  return randomBytes(bytes).toString('hex')
}

export function hashOfPassword(password: string): string {
  const salt = randomBytes(16)
  return `${salt.toString('hex')}:${scryptSync(password, salt, 32).toString('hex')}`
}

export function isPassword(password: string, passwordHash: string | null): boolean {
  const [salt, hash] = passwordHash?.split(':') ?? []
  if (!salt || !hash)
    return false
  return timingSafeEqual(scryptSync(password, Buffer.from(salt, 'hex'), 32), Buffer.from(hash, 'hex'))
}

const base32 = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567'

function decodeBase32(text: string): Buffer {
  let bits = ''
  for (const character of text.toUpperCase().replace(/=+$/, ''))
    bits += base32.indexOf(character).toString(2).padStart(5, '0')
  return Buffer.from((bits.match(/.{8}/g) ?? []).map(byte => Number.parseInt(byte, 2)))
}

/** A new seed for one-time codes, as authenticator apps take it. */
export function newSeed(): string {
  return Array.from(randomBytes(32), byte => base32[byte % 32]).join('')
}

/** The six digits that an authenticator app shows at this time (RFC 6238). */
export function oneTimeCode(seed: string, time = Date.now()): string {
  const counter = Buffer.alloc(8)
  counter.writeBigUInt64BE(BigInt(Math.floor(time / 30_000)))
  const digest = createHmac('sha1', decodeBase32(seed)).update(counter).digest()
  const offset = digest.at(-1)! & 15
  return String((digest.readUInt32BE(offset) & 0x7FFFFFFF) % 1_000_000).padStart(6, '0')
}

/** Clocks differ: the codes just before and after count too. */
export function isOneTimeCode(code: string, seed: string): boolean {
  return [-30_000, 0, 30_000].some(shift => oneTimeCode(seed, Date.now() + shift) === code.trim())
}
