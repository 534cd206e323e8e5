import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { baseColours } from './build/baseColours.ts'
import { catalogueParts } from './build/catalogueParts.ts'
import { contentPolicy } from './build/contentPolicy.ts'
import { emojiTable } from './build/emojiTable.ts'
import { firstScreen } from './build/firstScreen.ts'
import { hostPage } from './build/hostPage.ts'
import { iconFonts } from './build/iconFonts.ts'
import { notices } from './build/notices.ts'
import { pageImports } from './build/pageImports.ts'
import manifest from './package.json' with { type: 'json' }
import { host, port } from './scripts/port.mjs'

export default defineConfig({
  plugins: [vue({ features: { optionsAPI: false } }), hostPage(), baseColours(), firstScreen(), pageImports(), iconFonts(), emojiTable(), catalogueParts(), contentPolicy(), notices()],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  define: { __CLIENT_VERSION__: JSON.stringify(manifest.version) },
  // Settings that are fixed when the client is built; src/core/buildSettings.ts reads them.
  envPrefix: ['INSTANCE_URL', 'PRUFFO_'],
  build: {
    target: 'es2022',
    chunkSizeWarningLimit: 900,
    modulePreload: {
      polyfill: false,
      // Whoever loads a further piece has these already.
      resolveDependencies: (_, files, { hostType }) =>
        hostType === 'html' ? files : files.filter(file => !/\/(?:index|rolldown-runtime)-[^/]+$/.test(file)),
    },
    // What is loaded from above on demand may be there already.
    rolldownOptions: { checks: { pluginTimings: false, ineffectiveDynamicImport: false } },
  },
  server: {
    port: 5173,
    // The tests may build theirs meanwhile.
    watch: { ignored: ['**/.cache/client/**'] },
    proxy: Object.fromEntries(
      ['/api/', '/api-doc', '/streaming', '/files', '/proxy', '/avatar', '/twemoji', '/url', '/static-assets', '/verify-email/', '/sample', '/emoji/', '/sw.js', '/1/', '/recaptcha', '/rtmp', '/playback/']
        .map(path => [path, { target: `http://${host}:${port}`, ws: ['/streaming', '/rtmp'].includes(path) }]),
    ),
  },
  test: {
    include: ['src/**/*.test.ts', 'instance/**/*.test.ts'],
    environment: 'happy-dom',
    setupFiles: ['tests/unitSetup.ts'],
    restoreMocks: true,
    // A busy machine is no fault of the code.
    testTimeout: 60_000,
    hookTimeout: 60_000,
  },
})
