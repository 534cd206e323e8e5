/** Reads standard Base64 text. */
export function base64ToBytes(text: string): Uint8Array<ArrayBuffer> {
  // `atob` gives one character per byte and throws on malformed text: `YQ==` becomes [97].
  return Uint8Array.from(atob(text), character => character.charCodeAt(0))
}

export function base64ToBlob(text: string, type = ''): Blob {
  return new Blob([base64ToBytes(text)], { type })
}
