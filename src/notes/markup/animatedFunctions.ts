import type { CSSProperties } from 'vue'
import type { FunctionArguments } from './parser/nodes'
import './animatedFunctions.css'

/** How a function draws what stands inside it. Without `style` or `class` nothing is drawn around it. */
export interface FunctionLook { style?: CSSProperties, class?: string, sparkles?: boolean }

interface Motion {
  /** The reader wants animated texts. */
  animated: boolean
  /** … and the device doesn't ask for less motion. */
  running: boolean
}

export function prefersReducedMotion(): boolean {
  return matchMedia('(prefers-reduced-motion: reduce)').matches
}

const inlineBlock = (style: CSSProperties): FunctionLook => ({ style: { display: 'inline-block', ...style } })

/** A function that only moves. Where nothing moves its content stands still in the same box. */
function animation(keyframes: string, byDefault: string, timing = 'linear infinite', style: CSSProperties = {}) {
  return ({ speed }: FunctionArguments, { running }: Motion) =>
    inlineBlock(running ? { animation: `${keyframes} ${validSpeed(speed) ?? byDefault} ${timing}`, ...style } : {})
}

function validSpeed(speed: string | true | undefined): string | undefined {
  return typeof speed === 'string' && /^[\d.]+s$/.test(speed) ? speed : undefined
}

const fonts = ['serif', 'monospace', 'cursive', 'fantasy', 'emoji', 'math']

const functions = new Map<string, (args: FunctionArguments, motion: Motion) => FunctionLook | undefined>([
  ['tada', ({ speed }, { animated }) => ({
    class: 'ofm-tada',
    ...inlineBlock({ animation: animated ? `tada ${validSpeed(speed) ?? '1s'} linear infinite both` : undefined }),
  })],
  ['jelly', animation('ofm-rubberBand', '1s', 'linear infinite both')],
  ['twitch', animation('ofm-twitch', '0.5s', 'ease infinite')],
  ['shake', animation('ofm-shake', '0.5s', 'ease infinite')],
  ['spin', (args, motion) => animation(
    args.x ? 'ofm-spinX' : args.y ? 'ofm-spinY' : 'ofm-spin',
    '1.5s',
    'linear infinite',
    { animationDirection: args.left ? 'reverse' : args.alternate ? 'alternate' : 'normal' },
  )(args, motion)],
  ['jump', animation('ofm-jump', '0.75s')],
  ['bounce', animation('ofm-bounce', '0.75s', 'linear infinite', { transformOrigin: 'center bottom' })],
  ['flip', ({ h, v }) => inlineBlock({ transform: h && v ? 'scale(-1, -1)' : v ? 'scaleY(-1)' : 'scaleX(-1)' })],
  ['x2', () => ({ class: 'ofm-x2' })],
  ['x3', () => ({ class: 'ofm-x3' })],
  ['x4', () => ({ class: 'ofm-x4' })],
  ['font', (args) => {
    const fontFamily = fonts.find(font => args[font])
    return fontFamily === undefined ? undefined : inlineBlock({ fontFamily })
  }],
  ['blur', () => ({ class: '_ofm_blur_' })],
  ['rainbow', animation('ofm-rainbow', '1s')],
  ['sparkle', (_, { running }) => ({ sparkles: running })],
  ['rotate', ({ x, y, deg }) => {
    const turn = x ? 'perspective(128px) rotateX' : y ? 'perspective(128px) rotateY' : 'rotate'
    const degrees = Number.parseInt(String(deg), 10) || 90
    return inlineBlock({ transform: `${turn}(${degrees}deg)`, transformOrigin: 'center center' })
  }],
])

/** The names that do something, in the order in which the post form offers them. */
export const animatedOfmFunctions = [...functions.keys()]

/** Undefined for a name that does nothing: its markup shows as typed. */
export function functionLook(name: string, args: FunctionArguments, motion: Motion): FunctionLook | undefined {
  return functions.get(name)?.(args, motion)
}
