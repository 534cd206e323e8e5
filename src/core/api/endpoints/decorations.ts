/*
 * Types the requests that list avatar decorations and those under `admin/deco` that manage them.
 */
import type { AvatarDecoration, ManagedDecoration } from '../records/decoration'
import type { Paging } from './paging'

export interface DecorationEndpoints {
  'decorations': { params: { detail: boolean }, result: AvatarDecoration[] }
  'admin/deco/list': { params: Paging & { query?: string | null }, result: ManagedDecoration[] }
  'admin/deco/add': { params: { fileId: string }, result: void }
  'admin/deco/edit': {
    /**
     * Either one decoration with all its details, or several that share a category. Only the first
     * form can send null as the category.
     */
    params: Pick<ManagedDecoration, 'id' | 'name'> & { category: string | null, credit: string | null } | { ids: string[], category: string }
    result: void
  }
  'admin/deco/delete': { params: { id: string } | { ids: string[] }, result: void }
}
