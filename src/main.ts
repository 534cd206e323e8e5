import { startApp } from './core/startup/startApp'
import '@/ui/base.css'
import 'virtual:icon-fonts.css'

startApp()
