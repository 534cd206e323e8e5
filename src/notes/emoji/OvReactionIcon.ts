export { default } from './drawReactionIcon'
