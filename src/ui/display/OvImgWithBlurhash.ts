/*
 * Makes a component of `drawImgWithBlurhash`. `cover` needs its default here, since Vue turns an
 * absent Boolean prop into false.
 */
import { drawnComponent } from '../drawnComponent'
import { drawImgWithBlurhash } from './drawImgWithBlurhash'

export default drawnComponent(drawImgWithBlurhash, {
  src: String,
  hash: String,
  alt: String,
  title: String,
  size: Number,
  cover: { type: Boolean, default: true },
  ratio: Number,
})
