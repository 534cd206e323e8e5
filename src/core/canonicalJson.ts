import { isRecord } from './isRecord'

/** The same text for the same value, in whatever order its records have their fields. */
export function canonicalJson(value: unknown): string {
  return JSON.stringify(value, (_key, item) =>
    isRecord(item)
      ? Object.fromEntries(Object.entries(item).sort(([a], [b]) => a < b ? -1 : 1))
      : item) ?? 'null'
}
