const digits = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz#$%*+,-.:;=?@[]^_{|}~'

/** The colour that a blurhash holds as its average, as #rrggbb; nothing for what is no blurhash. */
export function averageColor(hash: string): string | undefined {
  const values = [...hash.slice(2, 6)].map(character => digits.indexOf(character))
  if (values.length < 4 || values.includes(-1))
    return undefined
  const color = values.reduce((sum, value) => sum * 83 + value, 0)
  return color > 0xFFFFFF ? undefined : `#${color.toString(16).padStart(6, '0')}`
}
