// Must run before the highlighter: otherwise it rewrites every code block of the page by itself.
Object.assign(globalThis, { Prism: { manual: true } })
