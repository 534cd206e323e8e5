import antfu from '@antfu/eslint-config'

export default antfu({
  type: 'app',
  vue: true,
  typescript: true,
  markdown: false,
  ignores: ['dist', 'public', 'src/locales/*.ts', '!src/locales/translator.ts', '!src/locales/languages.ts'],
  rules: {
    'no-console': 'off',
    'antfu/no-top-level-await': 'off',
    'node/prefer-global/process': 'off',
    'node/prefer-global/buffer': 'off',
    'vue/block-order': ['error', { order: ['script', 'template', 'style'] }],
  },
})
