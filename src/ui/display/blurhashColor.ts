const digits = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz#$%*+,-.:;=?@[]^_{|}~'

/** A blurhash writes its numbers in base 83. NaN for what is no number. */
export function base83(text: string): number {
  let number = text ? 0 : Number.NaN
  for (const character of text)
    number = digits.includes(character) ? number * 83 + digits.indexOf(character) : Number.NaN
  return number
}

/** The colour that a blurhash holds as its average, as #rrggbb; nothing for what is no blurhash. */
export function averageColor(hash: string): string | undefined {
  const color = hash.length < 6 ? Number.NaN : base83(hash.slice(2, 6))
  return color <= 0xFFFFFF ? `#${color.toString(16).padStart(6, '0')}` : undefined
}
