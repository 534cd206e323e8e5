export { default } from './drawTime'
