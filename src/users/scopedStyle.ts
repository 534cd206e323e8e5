import { asksBeyondOwnFiles } from '@/core/text/cssUrl'

/**
 * Adds somebody's own style sheet for what's within `scope` only: it can't read or cover anything beside that, and asks
 * no other host. What holds for a whole document, such as fonts and imports, is left out.
 */
export function addScopedStyle(css: string, scope: string): HTMLStyleElement {
  const element = document.createElement('style')
  document.head.append(element)
  try {
    insertScopedStyle(element, css, scope)
  }
  catch (error) {
    console.warn('This browser can\'t keep a style within the profile:', error)
  }
  return element
}

function insertScopedStyle({ sheet }: HTMLStyleElement, css: string, scope: string): void {
  const given = new CSSStyleSheet()
  given.replaceSync(css)
  const animations = Array.from(given.cssRules).filter(rule => rule instanceof CSSKeyframesRule)
  const names = new Map(animations.map(({ name }) => [name, `profile-${name}`]))
  clean(given, names)

  // Each by itself, so that none can end the scope around it.
  const scoped = sheet!.cssRules[sheet!.insertRule(`@scope (${scope}) {}`)] as CSSGroupingRule
  for (const { cssText } of given.cssRules)
    scoped.insertRule(cssText, scoped.cssRules.length)
  for (const animation of animations) {
    // The client has animations with names, too.
    animation.name = names.get(animation.name)!
    for (const frame of animation.cssRules)
      removeOutsidePictures((frame as CSSKeyframeRule).style)
    sheet!.insertRule(animation.cssText)
  }
}

function clean(list: CSSStyleSheet | CSSGroupingRule | CSSStyleRule, animations: ReadonlyMap<string, string>): void {
  for (let index = list.cssRules.length - 1; index >= 0; index--) {
    const rule = list.cssRules[index]!
    if (hasDeclarations(rule)) {
      const { style } = rule
      removeOutsidePictures(style)
      if (style.animationName)
        style.animationName = style.animationName.split(', ').map(name => animations.get(name) ?? name).join(', ')
    }
    else if (!(rule instanceof CSSConditionRule)) {
      list.deleteRule(index)
      continue
    }
    if ('cssRules' in rule)
      clean(rule as CSSGroupingRule, animations)
  }
}

function hasDeclarations(rule: CSSRule): rule is CSSStyleRule | CSSNestedDeclarations {
  return rule instanceof CSSStyleRule || ('CSSNestedDeclarations' in window && rule instanceof CSSNestedDeclarations)
}

function removeOutsidePictures(style: CSSStyleDeclaration): void {
  if (!asksBeyondOwnFiles(style.cssText))
    return
  for (const name of Array.from(style)) {
    const value = style.getPropertyValue(name)
    // Without a value of its own, it's part of a shorthand with variables: there an address could hide.
    if (!value || asksBeyondOwnFiles(value))
      style.removeProperty(name)
  }
}
