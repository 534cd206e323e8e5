/** What people fill in instead of writing a style sheet. */
export interface ProfileStyle {
  /**
   * A CSS value without its semicolon, as in '1px solid red'; `rule` adds that.
   */
  avatarBorder: string
  avatarShadow: string
  /**
   * Colours the name, and its glow when `nameEffect` is 'glow'.
   */
  nameColor: string
  nameEffect: 'none' | 'shadow' | 'glow'
}

export function buildProfileCss({ avatarBorder, avatarShadow, nameColor, nameEffect }: ProfileStyle): string {
  // Each effect gives a list, so that 'none' adds nothing when it's spread into the rule.
  const textShadow = {
    none: [],
    shadow: ['text-shadow: 0 2px 4px rgba(0,0,0,0.5)'],
    glow: [`text-shadow: 0 0 10px ${nameColor}`],
  }[nameEffect]
  // Blank lines part the rules and a line break ends the sheet. The transition stands in
  // '.avatar', not in '.avatar:hover', so the picture also shrinks back smoothly.
  return `${[
    rule('.avatar', [`border: ${avatarBorder}`, `box-shadow: ${avatarShadow}`, 'transition: transform 0.3s ease']),
    rule('.avatar:hover', ['transform: scale(1.1)']),
    rule('.name', [`color: ${nameColor}`, ...textShadow]),
  ].join('\n\n')}\n`
}

function rule(selector: string, declarations: string[]): string {
  // With '.name' and ['color: red'] this gives three lines: '.name {', then 'color: red;' indented
  // by two spaces, then '}'.
  return `${selector} {\n${declarations.map(declaration => `  ${declaration};\n`).join('')}}`
}

/**
 * Finished style sheets, made with the same `rule` but parted by single line breaks and without
 * one at the end.
 */
export const profileCssPresets = [
  {
    name: 'Modern Light',
    css: [
      rule('.avatar', ['border: 3px solid white', 'box-shadow: 0 0 10px rgba(0,0,0,0.1)', 'transition: transform 0.3s ease']),
      rule('.avatar:hover', ['transform: scale(1.1)']),
      rule('.name', ['color: #4a4a4a', 'font-weight: bold']),
      rule('.description', ['background: rgba(255,255,255,0.9)', 'padding: 20px', 'border-radius: 10px']),
    ].join('\n'),
  },
  {
    name: 'Dark Mode',
    css: [
      rule('.avatar', ['border: 3px solid #2ecc71', 'box-shadow: 0 0 20px rgba(46,204,113,0.2)', 'transition: transform 0.3s ease']),
      rule('.avatar:hover', ['transform: rotate(5deg) scale(1.1)']),
      rule('.name', ['color: #2ecc71', 'text-shadow: 0 2px 4px rgba(0,0,0,0.5)']),
      rule('.description', ['background: rgba(20,20,20,0.9)', 'color: #ecf0f1', 'padding: 20px', 'border-radius: 10px', 'border-left: 3px solid #2ecc71']),
    ].join('\n'),
  },
  {
    name: 'Glass',
    css: [
      rule('.avatar', ['border: 2px solid rgba(255,255,255,0.2)', 'box-shadow: 0 0 20px rgba(0,0,0,0.1)', 'transition: transform 0.3s ease']),
      rule('.description', ['background: rgba(255,255,255,0.1)', 'padding: 20px', 'border-radius: 15px', 'border: 1px solid rgba(255,255,255,0.2)']),
    ].join('\n'),
  },
]
