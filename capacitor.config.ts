// The phone projects are generated from this: see "On a phone" in the README.
export default {
  appId: 'com.pruffo.app',
  appName: 'Pruffo',
  webDir: 'dist',
  plugins: {
    Keyboard: { resizeOnFullScreen: true },
    FirebaseMessaging: { presentationOptions: ['badge', 'sound', 'alert'] },
  },
}
