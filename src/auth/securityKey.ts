import type { SecurityKeyChallenge, SecurityKeyProof } from '@/core/api/endpoints/account'
import { bytesToHex, decodeToBytes } from '@/core/bytes'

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
