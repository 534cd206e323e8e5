const byteUnits = ['B', 'KB', 'MB', 'GB', 'TB']

/** A count of bytes for people, in powers of 1024: 1536 is "2KB", with one decimal "1.5KB". */
export function formatBytes(count: number | null | undefined, decimals = 0): string {
  if (count == null)
    return '?'
  if (count === 0)
    return '0'
  if (count < 0)
    return `-${formatBytes(-count, decimals)}`
  const unit = Math.min(Math.max(Math.floor(Math.log(count) / Math.log(1024)), 0), byteUnits.length - 1)
  return (count / 1024 ** unit).toFixed(decimals).replace(/\.0+$/, '') + byteUnits[unit]
}

let inDeviceLocale: Intl.NumberFormat | undefined

export function formatNumber(value: number | null | undefined): string {
  return value == null ? 'N/A' : (inDeviceLocale ??= new Intl.NumberFormat()).format(value)
}
