/** A call that the client made to the phone. */
interface PhoneCall {
  plugin: string
  method: string
  options: any
}

/**
 * Makes a page believe that it runs in the phone app, the way the real one does: by the bridge that it puts into the
 * page before any script. It uses nothing from outside, so that Playwright can hand it to a page (`addInitScript`).
 */
export function installFakePhone(answers: Record<string, unknown> = {}) {
  const calls: PhoneCall[] = []
  const listeners: { event: string, listener: (body: unknown) => void }[] = []
  const phone = {
    calls,
    /** By plugin and method, such as `Device.getId`. Anything else answers with nothing. */
    answers,
    emit(event: string, body?: unknown) {
      listeners.filter(entry => entry.event === event).forEach(({ listener }) => listener(body))
    },
  }
  // Every plugin is there, and all its methods answer once, but for the one that listens.
  const methods = { find: (matches: (method: object) => boolean) => ({ rtype: matches({ name: 'addListener' }) ? 'callback' : 'promise' }) }
  Object.assign(globalThis, {
    fakePhone: phone,
    androidBridge: {},
    Capacitor: {
      PluginHeaders: { find: () => ({ methods }) },
      async nativePromise(plugin: string, method: string, options: unknown) {
        calls.push({ plugin, method, options })
        return phone.answers[`${plugin}.${method}`]
      },
      nativeCallback(plugin: string, _method: string, { eventName }: { eventName: string }, listener: (body: unknown) => void) {
        listeners.push({ event: `${plugin}.${eventName}`, listener })
        return Promise.resolve(String(listeners.length))
      },
    },
  })
  return phone
}
