// Shows pushed notifications and hands a click on one to the client.
let language = 'en-US'

// A new version takes over at once instead of waiting until pages under the old one are closed.
globalThis.addEventListener('install', () => globalThis.skipWaiting())
// Claiming matters for openWith: matchAll finds only windows that this worker controls.
globalThis.addEventListener('activate', event => event.waitUntil(globalThis.clients.claim()))

globalThis.addEventListener('message', ({ data }) => {
  if (data?.msg === 'initialize')
    language = data.lang
})

globalThis.addEventListener('push', (event) => {
  const { title = 'Pruffo', body, icon, order } = event.data?.json() ?? {}
  // waitUntil keeps the worker alive until the notification is shown.
  event.waitUntil(globalThis.registration.showNotification(title, { body, icon, lang: language, data: order }))
})

globalThis.addEventListener('notificationclick', (event) => {
  event.notification.close()
  event.waitUntil(openWith(event.notification.data))
})

async function openWith(order) {
  const [page] = await globalThis.clients.matchAll({ type: 'window' })
  if (!page) {
    // A relative url is resolved against the worker's origin; without an order the start page
    // opens.
    const address = new URL(order?.url ?? '/', globalThis.location.origin)
    if (order?.loginId)
      address.searchParams.set('loginId', order.loginId)
    return globalThis.clients.openWindow(address)
  }
  // An open window keeps its page and receives the order as a message instead of being reloaded.
  await page.focus()
  if (order)
    page.postMessage({ type: 'order', ...order })
}
