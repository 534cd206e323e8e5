/*
 * Pins down what theme properties compile to, first for the two base themes, then expression by
 * expression. Much of the table is broken input, which has to come out black instead of throwing
 * or looping.
 */
import { describe, expect, it } from 'vitest'
import { darkBaseTheme, lightBaseTheme } from '@/core/theme/baseThemes'
import { compileTheme } from './compileTheme'

const compile = (value: string, others: Record<string, string> = {}) => compileTheme({ props: { value, ...others } }).value

describe('compileTheme', () => {
  it('gives the base themes their colours', () => {
    const light = compileTheme(lightBaseTheme)
    expect(Object.keys(light)).toHaveLength(86)
    expect(light).toMatchObject({
      bg: 'rgb(245, 245, 245)',
      panel: 'rgb(253, 253, 253)',
      X2: 'rgb(248, 248, 248)',
      popup: 'rgb(255, 255, 255)',
      accentDarken: 'rgb(226, 32, 100)',
      accentLighten: 'rgb(238, 122, 162)',
      X8: 'rgb(235, 100, 147)',
      buttonGradateB: 'rgb(232, 77, 79)',
      focus: 'rgba(232, 77, 131, 0.3)',
      X15: 'rgba(253, 253, 253, 0)',
      fgHighlighted: 'rgb(103, 103, 103)',
      infoFg: 'rgb(255, 255, 255)',
      panelBorder: 'solid 1px var(--divider)',
    })
    expect(compileTheme(darkBaseTheme)).toMatchObject({
      panel: 'rgb(33, 33, 33)',
      popup: 'rgb(40, 40, 40)',
      navHoverFg: 'rgb(255, 255, 255)',
    })
  })

  // An alpha outside 0 to 1 counts as 1, so 1.5 makes a half transparent colour solid. A hue of 20
  // turned by -400 is -380, which wraps round to 340. In a chain the innermost change comes first:
  // hue, then saturation.
  it.each([
    ['#e7fffb24', 'rgba(231, 255, 251, 0.14)'],
    ['rgb(246 248 249)', 'rgb(246, 248, 249)'],
    ['transparent', 'rgba(0, 0, 0, 0)'],
    ['tomato', 'rgb(255, 99, 71)'],
    [':alpha<1.5<#12345680', 'rgb(18, 52, 86)'],
    [':hue<-400<hsl(20, 100%, 50%)', 'rgb(255, 0, 85)'],
    [':saturate<30<:hue<30<#e84d83', 'rgb(255, 84, 54)'],
    [':unknown<5<#fff', 'rgb(0, 0, 0)'],
    [':darken<much<#fff', 'rgb(0, 0, 0)'],
    ['@missing', 'rgb(0, 0, 0)'],
    ['@constructor', 'rgb(0, 0, 0)'],
    ['@value', 'rgb(0, 0, 0)'],
    ['no colour', 'rgb(0, 0, 0)'],
    ['@literal', 'rgb(0, 0, 0)'],
    [7 as unknown as string, 'rgb(0, 0, 0)'],
  ])('compiles %s to %s', (value, expected) => {
    // `literal` is CSS text, not a colour, so a reference to it gives black.
    expect(compile(value, { literal: '"#fff' })).toBe(expected)
  })

  it('resolves constants and emits nothing for them', () => {
    expect(compileTheme({ props: { $main: '#123', bg: '$main' } })).toEqual({ bg: 'rgb(17, 34, 51)' })
  })

  it('stands chains of any length', () => {
    // Evaluating such a chain by recursion could exhaust the call stack.
    expect(compile(`${':alpha<1<'.repeat(100_000)}#fff`)).toBe('rgb(255, 255, 255)')
  })
})
