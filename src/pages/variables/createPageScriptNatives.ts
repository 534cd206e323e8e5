/*
 * Lets a Page's script leave a callback with the runtime and draw on the Page's canvases. A script
 * asks for a canvas by name and gets an object with one function for each entry of the drawing
 * table, bound to that canvas's 2D context. Before the object is given out, the canvases requested
 * so far are held against the memory limit.
 */
import type { PageVarRuntime } from './PageVarRuntime'
import type { ScriptValue } from '@/scripting/language/values'
import { mostMemory } from '@/scripting/language/limits'
import { valToJs } from '@/scripting/language/plainData'
import { assertFunction, assertString, FN_NATIVE, LumiScriptError, OBJ } from '@/scripting/language/values'

type Context = CanvasRenderingContext2D

/** How many arguments a drawing function needs, and what it does with their plain values. */
const drawing: Record<string, [needed: number, draw: (context: Context, ...args: any[]) => void]> = {
  clear_rect: [4, (context, x, y, width, height) => context.clearRect(x, y, width, height)],
  fill_rect: [4, (context, x, y, width, height) => context.fillRect(x, y, width, height)],
  stroke_rect: [4, (context, x, y, width, height) => context.strokeRect(x, y, width, height)],
  fill_text: [3, (context, text, x, y, width) => context.fillText(text, x, y, width)],
  stroke_text: [3, (context, text, x, y, width) => context.strokeText(text, x, y, width)],
  set_line_width: [1, (context, width) => context.lineWidth = width],
  set_font: [1, (context, font) => context.font = font],
  set_fill_style: [1, (context, colour) => context.fillStyle = colour],
  set_stroke_style: [1, (context, colour) => context.strokeStyle = colour],
  begin_path: [0, context => context.beginPath()],
  close_path: [0, context => context.closePath()],
  move_to: [2, (context, x, y) => context.moveTo(x, y)],
  line_to: [2, (context, x, y) => context.lineTo(x, y)],
  arc: [5, (context, x, y, radius, start, end) => context.arc(x, y, radius, start, end)],
  rect: [4, (context, x, y, width, height) => context.rect(x, y, width, height)],
  fill: [0, context => context.fill()],
  stroke: [0, context => context.stroke()],
}

/** What a Page's script can do besides all that scripts of the app can. */
export function createPageScriptNatives(runtime: PageVarRuntime): Record<string, ScriptValue> {
  /** Those that were handed out. Each takes memory as soon as something is drawn on it. */
  const canvases = new Set<HTMLCanvasElement>()

  return {
    'OvPages:updated': FN_NATIVE(([callback]) => {
      assertFunction(callback)
      // There is one place for it, so a later call replaces the callback of an earlier one.
      runtime.pageVarUpdatedCallback = callback
    }),
    'OvPages:get_canvas': FN_NATIVE(([name]) => {
      assertString(name)
      const canvas = runtime.canvases.get(name.value)
      const context = canvas?.getContext('2d')
      if (!canvas || !context)
        throw new LumiScriptError(`There is no canvas "${name.value}".`)
      // A set, so a script that asks for the same canvas twice has it counted once.
      canvases.add(canvas)
      const pixels = [...canvases].reduce((sum, { width, height }) => sum + width * height, 0)
      // A pixel counts as four bytes, one each for red, green, blue and alpha: a canvas of 1000 by
      // 500 adds 2,000,000.
      if (4 * pixels > mostMemory)
        throw new LumiScriptError('The program holds too much.')
      return OBJ(new Map(Object.keys(drawing).map(name => [name, drawingFunction(name, context)])))
    }),
    // Scripts may call it already; there is nothing to draw yet.
    'OvPages:chart': FN_NATIVE(() => {}),
  }
}

function drawingFunction(name: string, context: Context): ScriptValue {
  const [needed, draw] = drawing[name]!
  return FN_NATIVE((args) => {
    if (args.length < needed)
      throw new LumiScriptError(`${name} needs ${needed} arguments.`)
    // An argument that is undefined stays so, and `valToJs` is not called on it. Arguments beyond
    // those that the table's function takes are ignored.
    draw(context, ...args.map(value => value && valToJs(value)))
  })
}
