/**
 * A piece of the first screen, from the host page if that has begun to load it. Whoever asks the browser again
 * for a module gets it a frame or two later, even if it is there.
 */
export function loadedAhead<Module>(name: string, load: () => Promise<Module>): Promise<Module> {
  return window.loadedAhead?.[name]?.catch(load) as Promise<Module> | undefined ?? load()
}
