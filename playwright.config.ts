import process from 'node:process'
import { defineConfig } from '@playwright/test'
import { findChromium } from './scripts/chromium.mjs'

export default defineConfig({
  testDir: 'tests',
  testMatch: '**/*.spec.ts',
  globalSetup: './tests/buildFirst.ts',
  outputDir: '.cache/test-results',
  fullyParallel: true,
  forbidOnly: Boolean(process.env.CI),
  workers: process.env.WORKERS ? Number(process.env.WORKERS) : '75%',
  // Generous, for machines that are busy with something else.
  timeout: 180_000,
  expect: { timeout: 15_000 },
  // Where nobody watches, a test that passes at its second try is listed as flaky and stops nothing.
  retries: process.env.CI ? 2 : 0,
  reporter: [['line']],
  use: {
    actionTimeout: 45_000,
    // Too narrow for the column of widgets, which shows much a second time.
    viewport: { width: 1040, height: 900 },
    colorScheme: 'light',
    locale: 'en-US',
    // Without a graphics card, what moves costs most of a test's time.
    contextOptions: { reducedMotion: 'reduce' },
    launchOptions: {
      executablePath: findChromium(),
      args: ['--disable-quic', '--disable-background-networking', '--disable-component-update', '--disable-sync', '--no-first-run'],
    },
  },
})
