// For the phone app only.

/** Listens to the phone's back button. The web view says whether it has a page to go back to. */
export async function onBackButton(handler: (canGoBack: boolean) => void): Promise<void> {
  const { App } = await import('@capacitor/app')
  await App.addListener('backButton', ({ canGoBack }) => handler(canGoBack))
}

/** Listens for links that the phone opens with the app. */
export async function onAppUrlOpen(handler: (url: string) => void): Promise<void> {
  const { App } = await import('@capacitor/app')
  await App.addListener('appUrlOpen', ({ url }) => handler(url))
}

/** Leaves the phone app. */
export async function exitApp(): Promise<void> {
  const { App } = await import('@capacitor/app')
  await App.exitApp()
}
