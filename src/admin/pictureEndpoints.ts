import type { PagedEndpoint } from '@/ui/lists/pagination'

/** Endpoints that list pictures which moderators keep for everybody. */
export type PictureEndpoint = Extract<PagedEndpoint, `admin/${'deco' | 'emoji'}/list`>
