export { default } from './drawImgWithBlurhash'
