/** What people see every day, for the tests of the catalogues. Texts are found in the code, so a new one counts by itself. */
const screens = import.meta.glob<string>([
  '../{app,auth,chat,compose,core,dialogs,drive,explore,notes,notifications,shells,timeline,ui,users}/**/*.{ts,vue}',
  '../settings/{pages/SettingsPage.vue,settingsSections.ts,navbarItems.ts}',
  '!../**/*.test.ts',
  '!../notes/{markup/cheatSheet.ts,pages/OfmCheatSheetPage.vue}',
  '!../ui/charts/**',
], { query: '?raw', import: 'default', eager: true })

const mentions = [
  /\bts\.([\w.]+)/g,
  /\bts\['([^']+)'\]/g,
  /(?<=\bt\([^)]*)'([\w.:-]+)'/g,
  /`(_[\w.]+)\.\$\{/g,
  /'(_\w+\.[\w.:-]+)'/g,
  /title: '(\w+)'/g,
]

/** Dotted paths into the catalogue: of a text, of a section that is read as a whole, or of what a text can do, such as `.length`. */
function pathsIn(code: string): string[] {
  const taken = [...code.matchAll(/\{ ([^{}]+) \} = i18n\.ts\b\.?([\w.]*)/g)]
    .flatMap(([, names, section]) => names!.split(', ').map(name => [section, name.split(':')[0]].filter(Boolean).join('.')))
  return [...taken, ...mentions.flatMap(mention => [...code.matchAll(mention)].map(([, path]) => path!))]
}

/** Those of the catalogue's keys whose texts the main screens read. */
export function keysOfScreens(keys: readonly string[]): string[] {
  const keysAt = (path: string): string[] => {
    const found = keys.filter(key => key === path || key.startsWith(`${path}.`))
    return found.length || !path.includes('.') ? found : keysAt(path.slice(0, path.lastIndexOf('.')))
  }
  const read = new Set([...new Set(Object.values(screens).flatMap(pathsIn))].flatMap(keysAt))
  return keys.filter(key => read.has(key))
}
