import '@/ui/base.css'
import 'virtual:icon-fonts.css'

console.info(`Pruffo v${__CLIENT_VERSION__}`)
