export { default } from './drawAvatar'
