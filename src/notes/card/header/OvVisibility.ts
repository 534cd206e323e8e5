export { default } from './drawVisibility'
