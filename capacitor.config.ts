import type { CapacitorConfig } from '@capacitor/cli'

// The phone projects are generated from this: see "On a phone" in the README.
const config: CapacitorConfig = {
  appId: 'com.pruffo.app',
  appName: 'Pruffo',
  webDir: 'dist',
  plugins: {
    Keyboard: { resizeOnFullScreen: true },
    FirebaseMessaging: { presentationOptions: ['badge', 'sound', 'alert'] },
  },
}

export default config
