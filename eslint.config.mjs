import antfu from '@antfu/eslint-config'

export default antfu({
  type: 'app',
  vue: true,
  typescript: true,
  markdown: false,
  // Catalogues are texts: some end in a blank, some hold several lines, and no formatter should touch them.
  ignores: ['dist', 'public', 'src/locales/??-??.ts'],
  rules: {
    'no-console': 'off',
    'antfu/no-top-level-await': 'off',
    'node/prefer-global/process': 'off',
    'node/prefer-global/buffer': 'off',
    'vue/block-order': ['error', { order: ['script', 'template', 'style'] }],
  },
})
