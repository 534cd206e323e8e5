const tokens: Record<string, (date: Date) => string | number> = {
  yyyy: date => date.getFullYear(),
  yy: date => twoDigits(date.getFullYear() % 100),
  MMMM: date => date.toLocaleString(undefined, { month: 'long' }),
  MMM: date => date.toLocaleString(undefined, { month: 'short' }),
  MM: date => twoDigits(date.getMonth() + 1),
  M: date => date.getMonth() + 1,
  dd: date => twoDigits(date.getDate()),
  d: date => date.getDate(),
  HH: date => twoDigits(date.getHours()),
  H: date => date.getHours(),
  hh: date => twoDigits(date.getHours() % 12 || 12),
  h: date => date.getHours() % 12 || 12,
  mm: date => twoDigits(date.getMinutes()),
  m: date => date.getMinutes(),
  ss: date => twoDigits(date.getSeconds()),
  s: date => date.getSeconds(),
  tt: date => date.getHours() < 12 ? 'AM' : 'PM',
}

const anyToken = new RegExp(Object.keys(tokens).join('|'), 'g')

/** Fills a pattern such as `yyyy-MM-dd HH-mm-ss` with a date in local time. */
export function formatDateTime(date: Date, format: string): string {
  return format.replace(anyToken, token => String(tokens[token](date)))
}

function twoDigits(value: number): string {
  return String(value).padStart(2, '0')
}
