import { asksBeyondOwnFiles } from '@/core/text/cssUrl'

interface Part {
  elements: string
  /** what in them stays as it is */
  limit: string
  /** the properties that hold there */
  holds: RegExp
}

const nearlyAll = /^(?!z-index)/
const isPassedOn = /^(?:--|font|letter|line|text|word)/

/**
 * All that somebody's own style can reach: their words, their picture, and the sheets that these lie on. What others have
 * written there and what can be pressed isn't among it, and nothing can be moved over that.
 */
function reachOf(userId: string): { parts: Part[], fences: string[] } {
  const id = CSS.escape(userId)
  const own = `[data-user-preview=${id}]`
  const card = `.note:has(> .article > ${own})`
  return {
    parts: [
      // Boxes that nothing leaves, so nearly everything holds. A button in there lies on top.
      { elements: '.dressable > *', limit: 'a, button', holds: nearlyAll },
      { elements: `.markup[data-author=${id}], .note-header ${own}`, limit: 'a, button', holds: /^(?:background|border-(?!image)|--|color$|font|letter|line|text|word)/ },
      // What lies on a sheet has its colour, so that it can be read.
      { elements: `.profile, ${card}, .article > ${own}`, limit: '*', holds: /^(?:background|border|box-shadow|color$|outline)/ },
    ],
    // Frames and shadows reach no further than the gap between two sheets, and pass under the words.
    fences: [
      `.profile, ${card} { clip-path: inset(-10px) }`,
      `${card} > :not(.article), ${card} > .article > .main { position: relative; z-index: 1 }`,
      `${card} :is(.replyTarget, .quoted) { background: var(--panel); color: var(--fg) }`,
    ],
  }
}

/**
 * Adds somebody's own style sheet for what is theirs within `scope`. It asks no other host. What holds for a whole
 * document, such as fonts and imports, is left out.
 */
export function addScopedStyle(css: string, scope: string, userId: string): HTMLStyleElement {
  const element = document.createElement('style')
  document.head.append(element)
  try {
    insertScopedStyle(element.sheet!, css, scope, userId)
  }
  catch (error) {
    console.warn('This browser can\'t keep a style within the profile:', error)
  }
  return element
}

function insertScopedStyle(sheet: CSSStyleSheet, css: string, scope: string, userId: string): void {
  const given = new CSSStyleSheet()
  given.replaceSync(css)
  const animations = Array.from(given.cssRules).filter(rule => rule instanceof CSSKeyframesRule)
  const names = new Map(animations.map(({ name }) => [name, `profile-${name}`]))
  // Once they have left their sheet, some browsers don't let them be changed.
  for (const animation of animations) {
    // The client has animations with names, too.
    animation.name = names.get(animation.name)!
    for (const frame of animation.cssRules)
      keepWhatHolds((frame as CSSKeyframeRule).style, nearlyAll)
    sheet.insertRule(animation.cssText)
  }

  const { parts, fences } = reachOf(userId)
  for (const { elements, limit, holds } of parts) {
    given.replaceSync(css)
    clean(given, names, holds)
    // The rule within lets selectors begin further out than the elements that they are for.
    const place = sheet.insertRule(`@scope (${scope} :is(${elements})) to (${limit}) { :where(:not(:scope)) {} }`, sheet.cssRules.length)
    const scoped = (sheet.cssRules[place] as CSSGroupingRule).cssRules[0] as CSSStyleRule
    // Each by itself, so that none can end the scope around it.
    for (const { cssText } of given.cssRules)
      scoped.insertRule(cssText, scoped.cssRules.length)
  }
  for (const fence of fences)
    sheet.insertRule(`:where(${scope}) { ${fence} }`)
}

function clean(list: CSSStyleSheet | CSSGroupingRule | CSSStyleRule, animations: ReadonlyMap<string, string>, holds: RegExp): void {
  for (let index = list.cssRules.length - 1; index >= 0; index--) {
    const rule = list.cssRules[index]!
    if (hasDeclarations(rule)) {
      const { style } = rule
      keepWhatHolds(style, holds)
      if (style.animationName)
        style.animationName = style.animationName.split(', ').map(name => animations.get(name) ?? name).join(', ')
    }
    else if (!(rule instanceof CSSConditionRule)) {
      list.deleteRule(index)
      continue
    }
    if ('cssRules' in rule)
      clean(rule as CSSGroupingRule, animations, holds)
    if (rule instanceof CSSStyleRule)
      passOn(rule)
  }
}

/** What is said of something around the words holds for them, but not for all else that is in there. */
function passOn(rule: CSSStyleRule): void {
  const { style } = rule
  const declarations = Array.from(style).filter(name => isPassedOn.test(name)).map(name => `${name}: ${style.getPropertyValue(name)}`)
  if (declarations.length)
    rule.insertRule(`:where(&) :where(:scope) { ${declarations.join(';')} }`)
}

function hasDeclarations(rule: CSSRule): rule is CSSStyleRule | CSSNestedDeclarations {
  return rule instanceof CSSStyleRule || ('CSSNestedDeclarations' in window && rule instanceof CSSNestedDeclarations)
}

/** Takes out what has no place there, and what would ask for more than own files. */
function keepWhatHolds(style: CSSStyleDeclaration, holds: RegExp): void {
  const mayAsk = asksBeyondOwnFiles(style.cssText)
  for (const name of Array.from(style)) {
    const value = style.getPropertyValue(name)
    // Thick frames and round corners would leave no room for the buttons in them.
    const isFrame = holds !== nearlyAll && /^border.*(?:radius|width)$/.test(name)
    // Without a value of its own, it's part of a shorthand with variables: anything could hide there.
    if (isFrame || !holds.test(name) || (mayAsk && (!value || asksBeyondOwnFiles(value))))
      style.removeProperty(name)
    if (isFrame && holds.test(name))
      style.setProperty(name, `min(${value}, 25px)`)
  }
}
