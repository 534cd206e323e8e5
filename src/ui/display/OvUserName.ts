/*
 * Makes a component of `drawUserName`, badges included.
 */
import { drawnComponent } from '../drawnComponent'
import { drawUserName } from './drawUserName'

export default drawnComponent(drawUserName, { user: Object, nowrap: Boolean })
