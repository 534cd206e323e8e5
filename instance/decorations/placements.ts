import type { Database } from '../database'
import type { Person } from '../users/records'
import type { AvatarDecorationPlacement } from '@/core/api/records/user'
import { fail } from '../errors'

export const avatarDecorationLimit = 4

/**
 * What somebody wears over their picture. The addresses come from the catalogue and never from whoever asks, or anybody
 * could put a picture of theirs on everybody's screen.
 */
export function placementsFor({ decorations }: Database, { avatarDecorations: worn }: Person, wanted: AvatarDecorationPlacement[]): AvatarDecorationPlacement[] {
  if (wanted.length > Math.max(avatarDecorationLimit, worn.length))
    fail('TOO_MANY_DECORATIONS')
  return wanted.map(({ id, angle, flipH, offsetX, offsetY }) => {
    // Those that have left the catalogue may stay where they are.
    const { url } = decorations.get(id) ?? worn.find(placement => placement.id === id) ?? fail('NO_SUCH_DECORATION')
    return { id, url, angle, flipH, offsetX, offsetY }
  })
}
