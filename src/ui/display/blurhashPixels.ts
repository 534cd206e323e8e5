import { base83 } from './blurhashColor'

const channels = [0, 1, 2]

/**
 * The red, green, blue and alpha of a blurhash's pixels; nothing for what is no blurhash. The package `blurhash` gives
 * the same, but takes six times as long, which shows when pictures come by the dozen while somebody scrolls.
 */
export function blurhashPixels(hash: string, size: number): Uint8ClampedArray<ArrayBuffer> | undefined {
  const shape = base83(hash.slice(0, 1))
  const columns = shape % 9 + 1
  const rows = Math.floor(shape / 9) + 1
  if (hash.length !== 4 + 2 * columns * rows)
    return
  const waves = wavesOf(hash, columns * rows)
  const cosines = cosinesFor(size)
  const pixels = new Uint8ClampedArray(size * size * 4).fill(255)
  const line = new Float64Array(columns)
  for (const channel of channels) {
    const wave = waves[channel]!
    for (let y = 0; y < size; y++) {
      // What all pixels of a line have in common.
      for (let column = 0; column < columns; column++) {
        line[column] = 0
        for (let row = 0; row < rows; row++)
          line[column]! += wave[row * columns + column]! * cosines[row * size + y]!
      }
      for (let x = 0; x < size; x++) {
        let light = 0
        for (let column = 0; column < columns; column++)
          light += line[column]! * cosines[column * size + x]!
        pixels[(y * size + x) * 4 + channel] = byteOf(light)
      }
    }
  }
  return pixels
}

/** How strong each wave is, for each colour. The first is the average. */
function wavesOf(hash: string, count: number): Float64Array[] {
  const average = base83(hash.slice(2, 6))
  const strongest = (base83(hash.charAt(1)) + 1) / 166
  const strengths = Array.from({ length: count }, (_, index) => base83(hash.slice(4 + index * 2, 6 + index * 2)))
  return channels.map(channel => Float64Array.from(strengths, (value, index) => {
    if (index === 0)
      return lightOf(average >> (16 - 8 * channel) & 255)
    const strength = (Math.floor(value / 19 ** (2 - channel)) % 19 - 9) / 9
    return strength * Math.abs(strength) * strongest
  }))
}

const mostWaves = 9
const cosinesBySize = new Map<number, Float64Array>()

function cosinesFor(size: number): Float64Array {
  const cosines = cosinesBySize.get(size)
    ?? Float64Array.from({ length: mostWaves * size }, (_, index) => Math.cos(Math.PI * Math.floor(index / size) * (index % size) / size))
  cosinesBySize.set(size, cosines)
  return cosines
}

function lightOf(byte: number): number {
  const part = byte / 255
  return part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4
}

const steps = 4096
let bytes: Uint8Array | undefined

function byteOf(light: number): number {
  bytes ??= Uint8Array.from({ length: steps + 1 }, (_, index) => {
    const part = index / steps
    return (part <= 0.0031308 ? part * 12.92 : 1.055 * part ** (1 / 2.4) - 0.055) * 255 + 0.5
  })
  return bytes[Math.round(Math.max(0, Math.min(1, light)) * steps)]!
}
