import type { SecurityKeyChallenge, SecurityKeyProof } from '@/core/api/endpoints/account'
import { $i } from '@/core/account/account'
import { bytesToHex, bytesToString, decodeToBytes } from '@/core/bytes'
import { hostname } from '@/core/instance/address'
import { userDisplayName } from '@/ui/display/userPaths'

/** Has the person touch a security key of theirs. Rejects when they don't want to, or take longer than a minute. */
export async function askSecurityKey({ challenge, challengeId, securityKeys }: SecurityKeyChallenge): Promise<SecurityKeyProof> {
  const credential = await navigator.credentials.get({
    publicKey: {
      challenge: decodeToBytes(challenge, 'base64'),
      allowCredentials: securityKeys.map(({ id }) => ({
        id: decodeToBytes(id, 'hex'),
        type: 'public-key',
        transports: ['usb', 'nfc', 'ble', 'internal'],
      })),
      timeout: 60_000,
    },
  }) as PublicKeyCredential
  const { signature, authenticatorData, clientDataJSON } = credential.response as AuthenticatorAssertionResponse
  return {
    signature: bytesToHex(signature),
    authenticatorData: bytesToHex(authenticatorData),
    clientDataJSON: bytesToHex(clientDataJSON),
    credentialId: credential.id,
    challengeId,
  }
}

/** Has the person touch a key that they want to sign in with from now on. Rejects like `askSecurityKey`. */
export async function createSecurityKey(challenge: string): Promise<{ clientDataJSON: string, attestationObject: string }> {
  const { id, username } = $i!
  const credential = await navigator.credentials.create({
    publicKey: {
      challenge: decodeToBytes(challenge, 'base64'),
      rp: { id: hostname, name: 'Halvex' },
      user: { id: decodeToBytes(id, 'ascii'), name: username, displayName: userDisplayName($i!) },
      pubKeyCredParams: [{ alg: -7, type: 'public-key' }],
      timeout: 60_000,
      attestation: 'direct',
    },
  }) as PublicKeyCredential
  const { clientDataJSON, attestationObject } = credential.response as AuthenticatorAttestationResponse
  // The server wants one as text and the other in hexadecimal.
  return { clientDataJSON: bytesToString(clientDataJSON), attestationObject: bytesToHex(attestationObject) }
}
