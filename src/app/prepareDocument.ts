import { deviceKind } from '@/core/input/deviceKind'
import { platformName } from '@/core/platform/platform'
import { readStored } from '@/core/storage'

const fontSizes: Record<string, string | undefined> = { 0: '14px', 1: '15px', 2: '16px', 3: '17px' }

/** What the whole page depends on before anything is drawn. */
export function prepareDocument(): void {
  const root = document.documentElement
  // Without a listener for touches, iOS doesn't show that a button is pressed.
  document.addEventListener('touchend', () => {}, { passive: true })

  // A file that misses the place for it would open where the client was.
  document.addEventListener('dragover', (event) => {
    if (event.defaultPrevented || !event.dataTransfer?.types.includes('Files'))
      return
    event.preventDefault()
    event.dataTransfer.dropEffect = 'none'
  })

  const followHeight = () => root.style.setProperty('--vh', `${window.innerHeight * 0.01}px`)
  followHeight()
  window.addEventListener('resize', followHeight)

  if (deviceKind !== 'desktop') {
    const viewport = document.querySelector<HTMLMetaElement>('meta[name="viewport"]')
    if (viewport)
      viewport.content += ', minimum-scale=1, maximum-scale=1, user-scalable=no, viewport-fit=cover'
  }

  root.className = platformName
  root.classList.toggle('useSystemFont', readStored('useSystemFont') !== undefined)
  root.style.fontSize = fontSizes[readStored('fontSize') ?? '1'] ?? ''

  const customCss = readStored('customCss')
  if (customCss) {
    const style = document.createElement('style')
    style.id = 'customCss'
    style.textContent = customCss
    document.body.append(style)
  }
}
