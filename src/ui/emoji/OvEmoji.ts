export { default } from './drawEmoji'
