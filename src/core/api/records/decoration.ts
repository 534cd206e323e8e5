/** A picture that people can lay over their own. */
export interface AvatarDecoration {
  id: string
  name: string
  url: string
  /** those without one stand together at the end */
  category?: string | null
  /** username of the person whose work it is */
  creditUname?: string | null
}

/** As moderators see and change it. */
export interface ManagedDecoration extends Omit<AvatarDecoration, 'creditUname'> {
  credit?: string | null
}
