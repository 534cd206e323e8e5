/*
 * Keeps a person's themes in device storage as one list per account id; adding and removing read
 * the whole list and write it back.
 */
import type { Theme } from '@/core/theme/theme'
import { $i } from '@/core/account/account'
import { readStored, writeStored } from '@/core/storage'

/**
 * Needs a signed-in account, so callers check `$i` first.
 */
const key = () => `themes:${$i!.id}` as const

/** The themes that the signed-in person has made or installed on this device. */
export function getThemes(): Theme[] {
  const themes = $i && readStored(key()) as Theme[] | undefined
  // Anything but an array counts as no themes, and entries without an id are dropped.
  return Array.isArray(themes) ? themes.filter(theme => theme?.id) : []
}

export async function addTheme(theme: Theme) {
  if ($i)
    store([...getThemes(), theme])
}

export async function removeTheme(theme: Theme) {
  if ($i)
    store(getThemes().filter(({ id }) => id !== theme.id))
}

function store(themes: Theme[]) {
  if (!writeStored(key(), themes))
    throw new Error('There is no room left for themes on this device')
}
