import antfu from '@antfu/eslint-config'
import { iconProblem, iconsIn } from './build/iconNames.mjs'
import { importOrder } from './build/importOrder.mjs'

export default antfu({
  type: 'app',
  vue: true,
  typescript: true,
  markdown: false,
  // Catalogues are texts: some end in a blank, some hold several lines, and no formatter should touch them.
  ignores: ['dist', 'public', 'src/locales/{??,???,??-??}.ts'],
  rules: {
    'no-console': 'off',
    'antfu/no-top-level-await': 'off',
    'node/prefer-global/process': 'off',
    'node/prefer-global/buffer': 'off',
    'vue/block-order': ['error', { order: ['script', 'template', 'style'] }],
  },
}, {
  // The build refuses an icon that the fonts lack; here it shows while the line is being written.
  files: ['src/**/*.vue', 'src/**/*.ts'],
  plugins: { icons: { rules: { known: { create: ({ sourceCode, report }) => ({
    Program() {
      for (const icon of iconsIn(sourceCode.text)) {
        const message = iconProblem(icon)
        if (message)
          report({ message, loc: sourceCode.getLocFromIndex(icon.index) })
      }
    },
  }) } } } },
  rules: { 'icons/known': 'error' },
}, {
  files: ['src/**/*.vue', 'src/**/*.ts'],
  plugins: { folders: { rules: { 'import-order': importOrder } } },
  rules: {
    'folders/import-order': 'error',
    // A name that nobody provides any more would give nothing, and the type check wouldn't know.
    'no-restricted-syntax': ['error', {
      selector: 'CallExpression[callee.name=/^(inject|provide)$/] > Literal:first-child',
      message: 'Take a typed InjectionKey, such as those of src/ui/surroundings.ts.',
    }, {
      selector: 'Property[key.name="src"] ~ Property[key.name="loading"]',
      message: 'Say `loading` before `src`: Safari fetches at once what has an address.',
    }],
    'vue/no-restricted-syntax': ['error', {
      selector: 'VAttribute[directive=true][key.argument.name="src"] ~ VAttribute[key.name="loading"]',
      message: 'Say `loading` before `:src`: Safari fetches at once what has an address.',
    }, {
      selector: 'VElement[name="iframe"]:not(:has(VAttribute[key.name="class"][value.value=/guest-frame/]))',
      message: 'A page in a frame can take the focus: give it the class of src/core/input/guestFrames.ts.',
    }],
  },
}, {
  // What people read stands in the catalogue, but for names and signs. The control panel and tools for the few speak English.
  files: ['src/**/*.vue'],
  ignores: ['src/{admin,ads,apps,game,stories}/**', 'src/themes/{OvMaterialYouSettings,pages/PreviewPage}.vue'],
  rules: { 'vue/no-bare-strings-in-template': ['error', {
    allowlist: [
      ...'()[]{}<>.,:;!?+-=*/#%&@"·•–—−×|1🆕🎉✨🚀',
      ...['Pruffo', '#BackOnPruffo', 'Authy', 'Google Authenticator', 'Last.fm', 'Tenor', 'Twitter'],
      ...['ID', 'JSON', 'N/A', 'OFM', 'RSS', 'null', 'px', 'v', 'A', 'I'],
    ],
    attributes: { '/.+/': ['alt', 'aria-label', 'label', 'placeholder', 'title'] },
  }] },
})
