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
  return format.replace(anyToken, token => String(tokens[token]!(date)))
}

const partStyles: Record<string, string | undefined> = {
  weekday: 'narrow',
  era: 'narrow',
  year: 'numeric',
  month: 'numeric',
  day: 'numeric',
  hour: 'numeric',
  minute: 'numeric',
  second: 'numeric',
  timeZoneName: 'short',
}

/**
 * Like `formatDateTime`, with literal text in brackets. In there `{{month:long}}` and its like stand for a part
 * of the date in the browser's language; other names in braces stay for the caller to fill.
 */
export function formatDatePattern(date: Date, pattern: string): string {
  return pattern.replace(/\[((?:[^[]|\[\])+)\]|([yMdHhmst])\2{0,3}/g, (run, literal?: string) => literal === undefined
    ? formatDateTime(date, run)
    : literal.replace(/\{\{(\w+)(?::(\w+))?\}\}/g, (placeholder, name: string, style?: string) => {
        if (!Object.hasOwn(partStyles, name))
          return placeholder
        try {
          const format = new Intl.DateTimeFormat(undefined, { [name]: style ?? partStyles[name] })
          return format.formatToParts(date).find(part => part.type === name)?.value ?? placeholder
        }
        catch {
          // People write these patterns: a style that doesn't exist stays as it is.
          return placeholder
        }
      }))
}

export function twoDigits(value: number): string {
  return String(value).padStart(2, '0')
}
