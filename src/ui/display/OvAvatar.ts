/*
 * Makes a component of `drawAvatar`; a prop has to be declared here under the name that the
 * drawing function reads.
 */
import { drawnComponent } from '../drawnComponent'
import { drawAvatar } from './drawAvatar'

export default drawnComponent(drawAvatar, {
  user: Object,
  target: String,
  size: Number,
  disableLink: Boolean,
  disablePreview: Boolean,
  showIndicator: Boolean,
  decorations: Array,
  disableDecorations: Boolean,
  showPfPOnClick: Boolean,
  onClick: Function,
})
