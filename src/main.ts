import { showStartFailure } from './core/startup/showStartFailure'
import { startApp } from './core/startup/startApp'
import '@/ui/base.css'
import 'virtual:icon-fonts.css'

startApp().catch(showStartFailure)
