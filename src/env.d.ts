/// <reference types="vite/client" />

declare const __CLIENT_VERSION__: string

declare module 'punycode/' {
  export * from 'punycode'
}

declare module '@twemoji/parser/dist/lib/regex' {
  const expression: RegExp | { default: RegExp }
  export default expression
}

declare module 'virtual:emoji-table' {
  const table: import('./notes/emoji/emojiTable').EmojiDef[]
  export default table
}
