/*
 * Makes drawUrlPreview a component with its three props declared.
 */
import { drawnComponent } from '@/ui/drawnComponent'
import { drawUrlPreview } from './drawUrlPreview'

export default drawnComponent(drawUrlPreview, { url: String, detail: Boolean, compact: Boolean })
