/*
 * Wraps `drawEmoji` as a component, naming its props for Vue.
 */
import { drawnComponent } from '../drawnComponent'
import { drawEmoji } from './drawEmoji'

export default drawnComponent(drawEmoji, { emoji: String, normal: Boolean, noStyle: Boolean, customEmojis: Array, isReaction: Boolean })
