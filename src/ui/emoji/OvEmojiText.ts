export { default } from './drawEmojiText'
