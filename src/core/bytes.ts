/** Reads text in one of the encodings that servers and security keys use. */
export function decodeToBytes(text: string, encoding: 'ascii' | 'base64' | 'hex'): Uint8Array<ArrayBuffer> {
  if (encoding === 'hex')
    return Uint8Array.from(text.match(/..?/g) ?? [], digits => Number.parseInt(digits, 16))
  // Base64 comes in two alphabets; the browser reads the standard one.
  const characters = encoding === 'base64' ? atob(text.replaceAll('-', '+').replaceAll('_', '/')) : text
  return Uint8Array.from(characters, character => character.charCodeAt(0))
}

export function bytesToHex(bytes: ArrayBuffer | Uint8Array): string {
  return Array.from(new Uint8Array(bytes), byte => byte.toString(16).padStart(2, '0')).join('')
}

export function base64ToBlob(text: string, type = ''): Blob {
  return new Blob([decodeToBytes(text, 'base64')], { type })
}

/** One character for each byte. */
export function bytesToString(bytes: ArrayBuffer | Uint8Array): string {
  return Array.from(new Uint8Array(bytes), byte => String.fromCharCode(byte)).join('')
}
