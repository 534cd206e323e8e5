export { default } from './drawNoteContent'
