/*
 * Brings the client from a bare page to a mounted app. Layout, first page, colours and language
 * start loading side by side; the account is settled before the layout is mounted. What needs no
 * place in the first screen, such as hotkeys, the stream's events and the back button, is bound
 * after mounting. A rejected layout, language or colours rejects the whole start.
 */
import { createApp } from 'vue'
import { loadLanguage } from '@/locales/i18n'
import { followChosenTheme } from '@/themes/chosenTheme'
import { clientVersion, reloadChannel } from '../client'
import { exitApp, onAppUrlOpen, onBackButton } from '../platform/app'
import { getDeviceLanguage } from '../platform/device'
import { isNativePlatform } from '../platform/platform'
import { preloadPage } from '../router/lazyPage'
import { mainRouter } from '../router/mainRouter'
import { appLocalStorage } from '../storage'
import { askInstance } from './askInstance'
import { bindHotkeys } from './bindHotkeys'
import { followBlurPreferences } from './blur'
import { followAccount } from './followAccount'
import { loadLayout } from './loadLayout'
import { followLostConnections } from './lostConnection'
import { announceUpdate, noteVersion } from './noteVersion'
import { prepareDocument } from './prepareDocument'
import { settleAccount, takeLoginId } from './settleAccount'

/** Runs once for each load of the page: every change of account reloads it. */
export async function startApp(): Promise<void> {
  console.info(`Pruffo v${clientVersion}`)
  // A message that carries an address leads there; an empty one reloads the page where it is.
  reloadChannel.onmessage = ({ data }) => data ? location.assign(data) : location.reload()

  // Kept for `announceUpdate` below: the call also stores the current version, so a second one
  // couldn't tell the last any more.
  const lastVersion = noteVersion()
  const loginId = takeLoginId()

  // Whatever the first screen needs is asked for before anything waits.
  const layout = loadLayout()
  preloadPage(mainRouter.currentRoute.value.component)
  const colours = followChosenTheme()
  const language = chooseLanguage()

  prepareDocument()
  document.documentElement.lang = await language
  await settleAccount(loginId)
  // Not awaited, so a slow or silent instance doesn't hold up the first screen.
  askInstance()

  await colours
  createApp(await layout).mount(mountElement())

  announceUpdate(lastVersion)
  onAppUrlOpen(url => mainRouter.push(new URL(url).pathname))
  // Goes back as long as there is somewhere to go, and leaves the app after that.
  onBackButton(canGoBack => canGoBack ? history.back() : void exitApp())
  followBlurPreferences()
  followLostConnections()
  followAccount()
  bindHotkeys()
  if (isNativePlatform)
    import('../input/keyboardHandler').then(({ keyboardHandler }) => console.info('Keyboard handler initialized:', keyboardHandler.getKeyboardState()))
}

async function chooseLanguage(): Promise<string> {
  // A device that can't tell its language counts as one without any, so that `en-US` is taken and
  // the start goes on. It is asked only when no language is stored.
  const device = () => getDeviceLanguage().catch(() => null)
  return loadLanguage(appLocalStorage.getItem('lang') || await device() || 'en-US')
}

/**
 * Takes the element that is already there, if any, so that the id stays unique in the document.
 */
function mountElement(): HTMLElement {
  const present = document.getElementById('pruffo_app')
  if (present) {
    console.warn('multiple import detected')
    return present
  }
  const element = document.createElement('div')
  element.id = 'pruffo_app'
  document.body.append(element)
  return element
}
