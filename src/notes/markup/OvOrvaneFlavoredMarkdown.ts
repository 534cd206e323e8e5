export { default } from './drawMarkup'
