/**
 * Finds components and functions by file path when they are asked for, so that a missing file
 * fails at that moment as a rejected promise and not as a broken import.
 */
interface LaterComponent {
  new (): {
    $props: {
      [prop: string]: any
      onDone?: (...results: any[]) => void
      onOk?: (...results: any[]) => void
      onMouseover?: () => void
      onMouseleave?: () => void
      onClosed?: () => void
    }
  }
}

const modules = import.meta.glob<{ default: LaterComponent }>([
  '/src/{dialogs,ui,drive,compose,notes,users,core}/**/*Dialog.vue',
  '/src/**/{OvPageWindow,OvModalPageWindow,OvUserPreview,OvToast,OvPopupMenu,OvContextMenu}.vue',
])

/** Finds by name a component whose feature isn't there yet. */
export function laterComponent(name: string): () => Promise<{ default: LaterComponent }> {
  // The slash makes the whole file name count: `OvToast` matches `/OvToast.vue`, but not
  // `/MyOvToast.vue`.
  const path = Object.keys(modules).find(path => path.endsWith(`/${name}.vue`))
  return path ? modules[path] : () => Promise.reject(new Error(`${name} isn't built yet`))
}

export async function laterFunctions(): Promise<any> {
  const [load] = Object.values(import.meta.glob('/src/drive/pickFileFromSources.ts'))
  return load()
}
