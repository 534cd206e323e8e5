import { i18n } from '@/locales/i18n'

/** What a right lets an app do, in words; its raw name where there are none for it. */
export function permissionText(name: string): string {
  const texts: Record<string, string> = i18n.ts._permissions
  return (Object.hasOwn(texts, name) && texts[name]) || name
}

/** The names of a list that somebody else has written, each once. */
export function distinctPermissions(names: readonly string[]): string[] {
  return [...new Set(names.map(name => name.trim()).filter(Boolean))]
}
