import { drawnComponent } from '../drawnComponent'
import { drawAvatar } from './drawAvatar'

export default drawnComponent(drawAvatar, {
  user: Object,
  size: Number,
  disableLink: Boolean,
  disablePreview: Boolean,
  showIndicator: Boolean,
  decorations: Array,
  disableDecorations: Boolean,
})
