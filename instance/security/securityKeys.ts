import type { Person, SecurityKey } from '../users/records'
import type { World } from '../world'
import type { SecurityKeyProof } from '@/core/api/endpoints/account'
import { Buffer } from 'node:buffer'
import { createHash, createPublicKey, randomBytes, verify } from 'node:crypto'
import { decode, decodeFirst } from 'cborg'
import { randomText } from '../account/credentials'

const challenges = new Map<string, { bytes: Buffer, userId: string }>()

/** What a key of this person has to sign now. */
export function newChallenge(person: Person): { challengeId: string, challenge: string } {
  const challengeId = randomText()
  const bytes = randomBytes(32)
  challenges.set(challengeId, { bytes, userId: person.id })
  return { challengeId, challenge: bytes.toString('base64') }
}

/** A challenge can be answered again after a failure, and never after a success. */
function answered<T>(person: Person, challengeId: string, check: (challenge: Buffer) => T | undefined): T | undefined {
  const challenge = challenges.get(challengeId)
  if (challenge?.userId !== person.id)
    return undefined
  try {
    const result = check(challenge.bytes)
    if (result !== undefined)
      challenges.delete(challengeId)
    return result
  }
  catch {
    // Whatever can't be read proves nothing.
    return undefined
  }
}

/** Whether one of the person's keys has signed the challenge. */
export function isProven({ url }: World, person: Person, proof: SecurityKeyProof): boolean {
  const id = Buffer.from(proof.credentialId, 'base64url').toString('hex')
  const key = person.secrets.securityKeys.find(key => key.id === id)
  const clientData = Buffer.from(proof.clientDataJSON, 'hex')
  const authenticatorData = Buffer.from(proof.authenticatorData, 'hex')
  const isSigned = key !== undefined && answered(person, proof.challengeId, challenge =>
    (isMadeFor(url, clientData, 'webauthn.get', challenge)
      && isTouched(url, authenticatorData)
      && verify('sha256', Buffer.concat([authenticatorData, sha256(clientData)]), key.publicKey, Buffer.from(proof.signature, 'hex')))
    || undefined) === true
  if (isSigned)
    key.lastUsed = new Date().toISOString()
  return isSigned
}

/** The new key that a browser reports, if it was made for this challenge. Any maker's keys are welcome, so nobody vouches for them. */
export function registeredKey({ url }: World, person: Person, { challengeId, name, clientData, attestation }: {
  challengeId: string
  name: string
  clientData: Buffer
  attestation: Buffer
}): SecurityKey | undefined {
  return answered(person, challengeId, (challenge) => {
    const authenticatorData = Buffer.from(decode(attestation).authData)
    if (!isMadeFor(url, clientData, 'webauthn.create', challenge) || !isTouched(url, authenticatorData))
      return undefined
    const endOfId = 55 + authenticatorData.readUInt16BE(53)
    const [publicKey] = decodeFirst(authenticatorData.subarray(endOfId), { useMaps: true }) as unknown as [Map<number, Uint8Array>]
    const coordinate = (label: number) => Buffer.from(publicKey.get(label)!).toString('base64url')
    return {
      id: authenticatorData.toString('hex', 55, endOfId),
      name,
      publicKey: createPublicKey({ key: { kty: 'EC', crv: 'P-256', x: coordinate(-2), y: coordinate(-3) }, format: 'jwk' })
        .export({ type: 'spki', format: 'pem' }) as string,
      lastUsed: new Date().toISOString(),
    }
  })
}

/** The browser says what it was asked, and by which page. */
function isMadeFor(url: string, clientData: Buffer, purpose: string, challenge: Buffer): boolean {
  const { type, challenge: given, origin } = JSON.parse(clientData.toString())
  return type === purpose && Buffer.from(given, 'base64url').equals(challenge) && new URL(origin).host === new URL(url).host
}

/** The key belongs to this host, and somebody was there. */
function isTouched(url: string, authenticatorData: Buffer): boolean {
  return authenticatorData.subarray(0, 32).equals(sha256(new URL(url).hostname)) && (authenticatorData[32]! & 1) === 1
}

function sha256(data: string | Buffer): Buffer {
  return createHash('sha256').update(data).digest()
}
