import type { DriveFile } from './drive'
import type { UserLite } from './user'

/** What each kind of block holds besides its id and type. The server checks none of it. */
export interface PageBlockFields {
  section: { title: string, children: PageBlock[] }
  /** with markup */
  text: { text: string }
  image: { fileId: string }
  textarea: { text: string }
  note: { note: string, detailed: boolean }
  canvas: { name: string, width: number, height: number }
  button: {
    text: string
    primary: boolean
    action: string
    /** of the dialog */
    content: string
    event: string
    /** shown once the event has been sent */
    message: string
    /** the variable that goes along with the event */
    var: string
    /** of the page's script */
    fn: string
  }
  radioButton: { name: string, title: string, values: string[], default: string }
  textInput: { name: string, text: string, default: string }
  textareaInput: { name: string, text: string, default: string }
  numberInput: { name: string, text: string, default: number }
  switch: { name: string, text: string, default: boolean }
  counter: { name: string, text: string, inc: number }
  if: { var: string, children: PageBlock[] }
  post: { text: string, attachCanvasImage: boolean, canvasId: string }
}

export type PageBlockType = keyof PageBlockFields

export type PageBlockOf<T extends PageBlockType> = { id: string, type: T } & { [F in keyof PageBlockFields[T]]?: PageBlockFields[T][F] | null }

export type PageBlock = { [T in PageBlockType]: PageBlockOf<T> }[PageBlockType]

/** An expression. */
export interface PageVariable {
  id: string
  /** only of the page's own variables, not of what stands within them */
  name?: string
  /** a kind of literal, a function of the table, or `fn:` and the name of a variable that holds a function; null for an empty slot */
  type: string | null
  /** a literal's text, number or function, or the name that it refers to */
  value?: unknown
  /** of a call */
  args?: PageVariable[]
}

/** The value of an expression that makes a function. */
export interface PageFunctionBody {
  slots: { name: string, type: null }[]
  expression: PageVariable
}

/** What people decide about a Page. */
export interface PageSettings {
  title: string
  /** its last part in the address, unique for its author */
  name: string
  summary: string | null
  font: 'serif' | 'sans-serif'
  /** a LumiScript program */
  script: string
  content: PageBlock[]
  variables: PageVariable[]
  alignCenter: boolean
  hideTitleWhenPinned: boolean
  isPublic: boolean
  eyeCatchingImageId: string | null
}

/** A document of blocks that somebody has made. */
export interface PageDocument extends PageSettings {
  id: string
  createdAt: string
  updatedAt: string
  userId: string
  user: UserLite
  eyeCatchingImage: DriveFile | null
  /** what its image blocks show */
  attachedFiles: DriveFile[]
  likedCount: number
  /** by the account that asks */
  isLiked?: boolean
}
