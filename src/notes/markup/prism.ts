import Prism from 'prismjs'
import './prismManual'

// Each language is a script of its own that looks for the highlighter here.
export default Object.assign(globalThis, { Prism }).Prism
