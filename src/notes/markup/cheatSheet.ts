/*
 * Supplies sample markup for a cheat sheet, keyed by topic, with the type of those keys derived
 * from the samples themselves. The samples are built on each call, from the current translation
 * and the instance's emoji list.
 */
import { $instance } from '@/core/instance/instanceMeta'
import { i18n } from '@/locales/i18n'

/** An example of every construct, by the key of its title; its description has the same key with "Description". */
export function cheatSheetSamples() {
  const { dummy } = i18n.ts._ofm
  // Puts the default speed beside a slow one: `jelly` gives `$[jelly 🍮] $[jelly.speed=5s 🍮]`. The
  // name has to be a function that reads `speed`, or both halves look the same.
  const withSpeed = (name: string) => `$[${name} 🍮] $[${name}.speed=5s 🍮]`
  return {
    mention: '@example',
    hashtag: '#test',
    url: 'https://example.com',
    link: `[${dummy}](https://example.com)`,
    emoji: `:${$instance.emojis?.[0]?.name ?? 'emojiname'}:`,
    bold: `**${dummy}**`,
    small: `<small>${dummy}</small>`,
    quote: `> ${dummy}`,
    center: `<center>${dummy}</center>`,
    inlineCode: '`<: "Hello, world!"`',
    blockCode: `\`\`\`
~ (#i, 100) {
  <: ? ((i % 15) = 0) "FizzBuzz"
    .? ((i % 3) = 0) "Fizz"
    .? ((i % 5) = 0) "Buzz"
    . i
}
\`\`\``,
    inlineMath: '\\(x = \\frac{-b \\pm \\sqrt{b^2 - 4ac}}{2a}\\)',
    flip: ['flip', 'flip.v', 'flip.h,v'].map(flip => `$[${flip} ${dummy}]`).join('\n'),
    font: ['serif', 'monospace', 'cursive', 'fantasy'].map(font => `$[font.${font} ${dummy}]`).join('\n'),
    x2: '$[x2 🍮]',
    x3: '$[x3 🍮]',
    x4: '$[x4 🍮]',
    blur: `$[blur ${dummy}]`,
    jelly: withSpeed('jelly'),
    tada: withSpeed('tada'),
    jump: withSpeed('jump'),
    bounce: withSpeed('bounce'),
    spin: `$[spin 🍮] $[spin.left 🍮] $[spin.alternate 🍮]
$[spin.x 🍮] $[spin.x,left 🍮] $[spin.x,alternate 🍮]
$[spin.y 🍮] $[spin.y,left 🍮] $[spin.y,alternate 🍮]

$[spin.speed=5s 🍮]`,
    shake: withSpeed('shake'),
    twitch: withSpeed('twitch'),
    rainbow: withSpeed('rainbow'),
    sparkle: '$[sparkle 🍮]',
    rotate: '$[rotate 🍮]',
    plain: '<plain>**bold** @mention #hashtag `code` $[x2 🍮]</plain>',
  }
}

/**
 * Follows the object above, so a sample added or removed there changes the topics too.
 */
export type CheatSheetTopic = keyof ReturnType<typeof cheatSheetSamples>
