/*
 * Runs programs and gathers what they print for display. `run` empties the list, makes an
 * interpreter and parses the source before executing it. Printed and final values go through `add`
 * into the plain array `lines`, and `draw` copies its end into the reactive `output`, once per
 * frame at most while lines pour in. Scripts stay in `running` until they are aborted, which is
 * what `isRunning` and `stop` go by.
 */
import type { Ref } from 'vue'
import type { LumiScript } from './language/LumiScript'
import type { ScriptNode } from './language/nodes'
import { computed, shallowReactive, shallowRef } from 'vue'
import { $i } from '@/core/account/account'
import { showAlert, showError } from '@/core/popups/dialogs'
import { mainRouter } from '@/core/router/mainRouter'
import { useRouter } from '@/core/router/useRouter'
import { i18n } from '@/locales/i18n'
import { useInterpreters } from './createInterpreter'
import { parse } from './language/parser/parse'
import { valToString } from './language/textForms'

export interface OutputLine {
  /** from 1 */
  id: number
  text: string
  /** Printed by the program; the line with its final value isn't. */
  print: boolean
}

// A program can print faster than anybody reads.
export const mostLines = 300
const mostCharacters = 10_000

/** Programs of the people themselves, run with their account. Each run is a program of its own, beside the earlier ones. */
export function useScriptRuns(storageKey: 'widget' | 'scratchpad'): {
  output: Readonly<Ref<readonly OutputLine[]>>
  run: (source: string) => Promise<void>
  isRunning: Readonly<Ref<boolean>>
  /** Ends all runs, with their timers. */
  stop: () => void
} {
  const createInterpreter = useInterpreters()
  const isOfPage = storageKey === 'scratchpad' && useRouter() === mainRouter
  // Shallow, so only a new array is noticed: `draw` has to assign a slice, not push.
  const output = shallowRef<OutputLine[]>([])
  let lines: OutputLine[] = []
  let lastId = 0
  // False while a frame has been asked for and hasn't come yet.
  let isDrawn = true
  const running = shallowReactive(new Set<LumiScript>())

  function add(text: string, print: boolean): void {
    lines.push({ id: ++lastId, text: text.length > mostCharacters ? `${text.slice(0, mostCharacters)}…` : text, print })
    // Trimming at twice the limit spares a copy for each further line: the 601st leaves 300, with
    // the ids 302 to 601.
    if (lines.length > 2 * mostLines)
      lines = lines.slice(-mostLines)
    if (isDrawn)
      requestAnimationFrame(draw)
    isDrawn = false
  }

  function draw(): void {
    isDrawn = true
    output.value = lines.slice(-mostLines)
  }

  async function run(source: string): Promise<void> {
    lines = []
    lastId = 0
    // The old output goes at once, even if the source turns out not to parse.
    draw()
    const script = createInterpreter({
      asker: i18n.ts.yourScript,
      storageKey,
      isOfPage,
      token: $i?.token,
      // A printed string appears without quotes, while a final one gets them from `valToString`.
      out: value => add(value.type === 'str' ? value.value : valToString(value), true),
      log: {
        end: ({ val }) => add(valToString(val, true), false),
        // Nobody calls its functions any more.
        rest: () => script.abort(),
      },
    })
    const program = await readProgram(source)
    // An empty program is an empty list, which is truthy, so only a failed parse ends here.
    if (!program)
      return
    running.add(script)
    // The end of `exec` alone doesn't remove a script, since its timers may go on. Both `rest` and
    // `stop` come through this abort.
    script.signal.addEventListener('abort', () => running.delete(script))
    await script.exec(program).catch(error => showError(error))
  }

  return {
    output,
    run,
    isRunning: computed(() => running.size > 0),
    // Aborting deletes from the set while it is being walked, which a `Set` allows.
    stop: () => running.forEach(script => script.abort()),
  }
}

async function readProgram(source: string): Promise<ScriptNode[] | null> {
  try {
    return parse(source)
  }
  catch {
    await showAlert({ type: 'error', text: 'Syntax error :(' })
    return null
  }
}
