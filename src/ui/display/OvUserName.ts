export { default } from './drawUserName'
