import { createApp } from 'vue'
import { $i } from '@/core/account/account'
import { refreshAccount } from '@/core/account/signIn'
import { clientVersion, reloadApp, reloadChannel } from '@/core/client'
import { discardWork, lostWith } from '@/core/drafts/unsaved'
import { firstContent } from '@/core/firstScreen/firstContent'
import { leaveKeysToInputMethods } from '@/core/input/inputMethods'
import { keepFocus } from '@/core/input/keepFocus'
import { refuseUnseenPresses } from '@/core/input/unseenPresses'
import { afterNextFrame } from '@/core/nextFrame'
import { exitApp, onAppUrlOpen, onBackButton } from '@/core/platform/app'
import { getDeviceLanguage } from '@/core/platform/device'
import { isNativePlatform } from '@/core/platform/platform'
import { isAtStart } from '@/core/router/layers'
import { mainRouter, startMainRouter } from '@/core/router/mainRouter'
import { changeTogether, readStored, removeStored, storeNothingOf, writeStored } from '@/core/storage'
import { matchLanguage } from '@/locales/catalogues'
import { loadLanguage } from '@/locales/i18n'
import { followChosenTheme } from '@/themes/chosenTheme'
import { preloadPage } from '@/ui/pages/lazyPage'
import { askInstance } from './askInstance'
import { bindHotkeys } from './bindHotkeys'
import { followBlurPreferences } from './blur'
import { followAccount } from './followAccount'
import { loadLayout } from './loadLayout'
import { followLostConnections } from './lostConnection'
import { followLostPictures } from './lostPictures'
import { announceUpdate, noteVersion } from './noteVersion'
import { prepareDocument } from './prepareDocument'
import { routes } from './routes'
import { keepToAccount, settleAccount, takeLoginId, tellOfSwitch } from './settleAccount'
import { startPlugins } from './startPlugins'
import './popups'

/** Runs once for each load of the page: every change of account reloads it. */
export async function startApp(): Promise<void> {
  console.info(`Pruffo v${clientVersion}`)
  reloadChannel.onmessage = ({ data }) => {
    if (typeof data === 'string')
      return location.assign(data)
    if (data?.leaver) {
      if (data.leaver !== $i?.id)
        return
      // They have agreed to lose what they had begun, here, too.
      discardWork(lostWith())
      storeNothingOf(data.leaver)
    }
    reloadApp()
  }
  attempt(keepToAccount)

  leaveKeysToInputMethods()
  refuseUnseenPresses()
  startMainRouter(routes)
  const lastVersion = noteVersion()
  if ($i)
    adoptDrafts($i.id)
  const loginId = takeLoginId()

  // Whatever the first screen needs is asked for before anything waits.
  preloadPage(mainRouter.currentRoute.value.component)
  const layout = loadLayout()
  const colours = followChosenTheme().catch(error => console.error('The theme could not be applied:', error))
  const language = chooseLanguage()
  // They are awaited one after the other, and each may fail before its turn.
  for (const work of [layout, language])
    work.catch(() => {})

  attempt(prepareDocument)
  document.documentElement.lang = await language
  await settleAccount(loginId)
  // A visitor's first screen is about the instance. Others see what their last start has left, and what's new right after.
  if (!$i)
    askInstance()

  await colours
  const page = createApp(await layout)
  // A key may be pressed as soon as there is something to see.
  attempt(bindHotkeys)
  page.mount(mountElement())
  for (const step of [followBlurPreferences, followLostPictures, followLostConnections])
    attempt(step)
  await afterNextFrame()
  goOn(lastVersion)
}

/** What the first screen doesn't wait for. */
function goOn(lastVersion: string | null): void {
  if ($i) {
    refreshAccount()
    askInstance()
  }
  announceUpdate(lastVersion)
  for (const step of [followAccount, tellOfSwitch, startPlugins, keepFocus])
    attempt(step)
  firstContent.then(() => import('./loadAhead')).then(({ loadAhead }) => loadAhead()).catch(() => {})
  // The page's own scripts may use it, too.
  if (window.gtag)
    import('@/users/growthAnalytics').catch(error => console.warn('The growth statistics could not be loaded:', error))
  if (isNativePlatform) {
    onAppUrlOpen(openLinkOfPhone)
    onBackButton(canGoBack => canGoBack && !isAtStart() ? history.back() : void exitApp())
    import('@/core/input/keyboardHandler').then(({ keyboardHandler }) => console.info('Keyboard handler initialized:', keyboardHandler.getKeyboardState()))
  }
}

/** One failing step must not stop the next. */
function attempt(step: () => void): void {
  try {
    step()
  }
  catch (error) {
    console.error('A step of the start failed:', error)
  }
}

/** Once all accounts shared them: they are those of whoever is signed in, each with an entry of its own. */
function adoptDrafts(accountId: string): void {
  const drafts = readStored('drafts')
  if (drafts) {
    changeTogether(() => {
      removeStored('drafts')
      return Object.entries(drafts).every(([purpose, draft]) => writeStored(`draft:${accountId}:drafts:${purpose}`, draft))
    })
  }
}

async function chooseLanguage(): Promise<string> {
  const ofDevice = async () => matchLanguage(await getDeviceLanguage().catch(() => '') || 'en-US')
  return loadLanguage(readStored('lang') || await ofDevice())
}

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

function openLinkOfPhone(url: string): void {
  const { pathname, search } = new URL(url)
  // The pattern, because some addresses carry one-time codes.
  console.info('App opened with URL:', mainRouter.resolve(pathname)?.route.path)
  mainRouter.push(pathname + search)
}
