import { Buffer } from 'node:buffer'

interface Size { width: number, height: number, orientation?: number }

const beginnings: [type: string, hexadecimal: string][] = [
  ['image/png', '89504e470d0a1a0a'],
  ['image/gif', '47494638'],
  ['image/jpeg', 'ffd8ff'],
  ['application/pdf', '25504446'],
  ['video/webm', '1a45dfa3'],
  ['audio/mpeg', '494433'],
]

/** What a file is by its first bytes, whatever its sender calls it. */
export function typeOfContent(content: Uint8Array): string | undefined {
  const bytes = Buffer.from(content.buffer, content.byteOffset, content.length)
  if (bytes.toString('latin1', 0, 4) === 'RIFF' && bytes.toString('latin1', 8, 12) === 'WEBP')
    return 'image/webp'
  const start = bytes.toString('hex', 0, 8)
  return beginnings.find(([, beginning]) => start.startsWith(beginning))?.[0]
}

/** Width and height as the file's own head tells them; clients need them to keep the place free. */
export function pictureSize(content: Uint8Array): Size | undefined {
  const bytes = Buffer.from(content.buffer, content.byteOffset, content.length)
  try {
    switch (typeOfContent(content)) {
      case 'image/png':
        return { width: bytes.readUInt32BE(16), height: bytes.readUInt32BE(20) }
      case 'image/gif':
        return { width: bytes.readUInt16LE(6), height: bytes.readUInt16LE(8) }
      case 'image/webp':
        return sizeOfWebp(bytes)
      case 'image/jpeg':
        return sizeOfJpeg(bytes)
    }
  }
  catch {
    // A picture that ends within its head has no size.
  }
}

function sizeOfWebp(bytes: Buffer): Size {
  switch (bytes.toString('latin1', 12, 16)) {
    case 'VP8X':
      return { width: bytes.readUIntLE(24, 3) + 1, height: bytes.readUIntLE(27, 3) + 1 }
    case 'VP8L': {
      const bits = bytes.readUInt32LE(21)
      return { width: (bits & 0x3FFF) + 1, height: (bits >> 14 & 0x3FFF) + 1 }
    }
    default:
      return { width: bytes.readUInt16LE(26) & 0x3FFF, height: bytes.readUInt16LE(28) & 0x3FFF }
  }
}

/** Walks from segment to segment up to the one that starts the frame. */
function sizeOfJpeg(bytes: Buffer): Size | undefined {
  for (let at = 2; at < bytes.length; at += 2 + bytes.readUInt16BE(at + 2)) {
    const marker = bytes[at + 1]!
    if (marker >= 0xC0 && marker <= 0xCF && ![0xC4, 0xC8, 0xCC].includes(marker))
      return { width: bytes.readUInt16BE(at + 7), height: bytes.readUInt16BE(at + 5) }
  }
}
