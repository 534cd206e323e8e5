/*
 * Makes drawReactionIcon a component by declaring the props it reads.
 */
import { drawnComponent } from '@/ui/drawnComponent'
import { drawReactionIcon } from './drawReactionIcon'

export default drawnComponent(drawReactionIcon, { reaction: String, customEmojis: Array, noStyle: Boolean })
