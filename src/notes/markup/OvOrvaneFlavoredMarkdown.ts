import { drawnComponent } from '@/ui/drawnComponent'
import { drawMarkup } from './drawMarkup'

export default drawnComponent(drawMarkup, {
  text: String,
  plain: Boolean,
  nowrap: Boolean,
  author: Object,
  customEmojis: Array,
  isNote: { type: Boolean, default: true },
  currentNote: Object,
})
