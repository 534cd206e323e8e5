/*
 * Makes a component of `drawMarkup` by declaring the props it takes.
 */
import { drawnComponent } from '@/ui/drawnComponent'
import { drawMarkup } from './drawMarkup'

/**
 * `isNote` needs its default: Vue turns an absent Boolean prop into false, which would send
 * hashtags to the explore page.
 */
export const markupProps = {
  text: String,
  plain: Boolean,
  nowrap: Boolean,
  clamped: Boolean,
  author: Object,
  customEmojis: Array,
  isNote: { type: Boolean, default: true },
  currentNote: Object,
}

export default drawnComponent(drawMarkup, markupProps)
