import { startApp } from '@/app/startApp'
import '@/ui/base.css'
import 'virtual:icon-fonts.css'

startApp().catch((error) => {
  console.error('The client can\'t start:', error)
  // The host page says so: nothing more can be loaded for it.
  window.dispatchEvent(new Event('startfailed'))
})
