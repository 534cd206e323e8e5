/// <reference types="vite/client" />

declare const __CLIENT_VERSION__: string

declare module 'punycode/' {
  export * from 'punycode'
}
