import type { AvatarDecoration } from '@/core/api/records/decoration'
import type { AvatarDecorationPlacement } from '@/core/api/records/user'
import { groupBy } from '@/core/lists'
import { i18n } from '@/locales/i18n'

/** 0.275 turns are 99°, and not a little less. */
const whole = (value: number) => Math.floor(Number(value.toPrecision(12)))

export const angleText = (turns: number): string => `${whole(turns * 360)}°`
export const shiftText = (part: number): string => `${whole(part * 100)}%`

/** Another window may have moved the one that stood at `index`, or taken it off: then it's -1. */
export function findPlacement(worn: readonly AvatarDecorationPlacement[], index: number, id: string): number {
  return worn[index]?.id === id ? index : worn.findIndex(placement => placement.id === id)
}

/** By category and name, each in the order of the alphabet; what has no category comes last. */
export function groupDecorations(decorations: readonly AvatarDecoration[]): [category: string, decorations: AvatarDecoration[]][] {
  const { other } = i18n.ts
  const groups = groupBy(decorations.toSorted((a, b) => a.name.localeCompare(b.name)), ({ category }) => category || other)
  return [...groups].sort(([a], [b]) => Number(a === other) - Number(b === other) || a.localeCompare(b))
}
