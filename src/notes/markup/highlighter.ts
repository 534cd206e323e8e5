import type { TokenStream } from 'prismjs'
import Prism from './prism'
import 'prismjs/components/prism-typescript'
import 'prismjs/components/prism-jsx'
import 'prismjs/components/prism-tsx'
import 'prismjs/components/prism-bash'
import 'prismjs/components/prism-c'
import 'prismjs/components/prism-cpp'
import 'prismjs/components/prism-csharp'
import 'prismjs/components/prism-diff'
import 'prismjs/components/prism-go'
import 'prismjs/components/prism-java'
import 'prismjs/components/prism-json'
import 'prismjs/components/prism-kotlin'
import 'prismjs/components/prism-lua'
import 'prismjs/components/prism-markdown'
import 'prismjs/components/prism-markup-templating'
import 'prismjs/components/prism-php'
import 'prismjs/components/prism-python'
import 'prismjs/components/prism-ruby'
import 'prismjs/components/prism-rust'
import 'prismjs/components/prism-scss'
import 'prismjs/components/prism-sql'
import 'prismjs/components/prism-swift'
import 'prismjs/components/prism-toml'
import 'prismjs/components/prism-yaml'

/** Longer code is shown plainly: in some languages the time grows with the square of the length. */
const longestCode = 5000

/** The languages stand in one record with the highlighter's functions, which are no languages. */
export function languageOf(name: string | null | undefined): string {
  const isLanguage = name && Object.hasOwn(Prism.languages, name) && typeof Prism.languages[name] === 'object'
  return isLanguage ? name : 'js'
}

export function tokensOf(code: string, language: string): TokenStream {
  return code.length > longestCode ? code : Prism.tokenize(code, Prism.languages[language]!)
}
