/*
 * Makes a component of `drawTime`, which takes its time as text or as a Date.
 */
import { drawnComponent } from '../drawnComponent'
import { drawTime } from './drawTime'

export default drawnComponent(drawTime, { time: [String, Date], mode: String })
