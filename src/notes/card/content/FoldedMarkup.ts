import { markupProps } from '@/notes/markup/OvOrvaneFlavoredMarkdown'
import { drawnComponent } from '@/ui/drawnComponent'
import { drawFoldedMarkup } from './drawFoldedMarkup'

/** What people say of themselves or of what is theirs. */
export default drawnComponent(drawFoldedMarkup, markupProps)
