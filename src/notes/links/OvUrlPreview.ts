export { default } from './drawUrlPreview'
