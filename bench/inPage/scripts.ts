import { LumiScript } from '../../src/scripting/language/LumiScript'
import { parse } from '../../src/scripting/language/parser/parse'
import { valToJs } from '../../src/scripting/language/plainData'

const turns = 100_000
const rounds = 9

async function addOne(n: number): Promise<number> {
  return n + 1
}

async function countPlainly(): Promise<number> {
  let n = 0
  for (let turn = 0; turn < turns; turn++)
    n = await addOne(n)
  return n
}

/** A program as the scratchpad runs it. */
async function countInScript(): Promise<number> {
  const script = new LumiScript({}, { log: { end: () => {} } })
  await script.exec(parse(`$n <- 0 ~ ${turns} { n <- (n + 1) }`))
  return valToJs(script.scope.get('n'))
}

async function timeOf(count: () => Promise<number>): Promise<number> {
  const start = performance.now()
  // Whatever nobody looks at, the compiler may leave out.
  if (await count() !== turns)
    throw new Error('It hasn\'t counted to the end.')
  return performance.now() - start
}

Object.assign(window, {
  async countBothWays() {
    const runs = []
    for (let round = 0; round < rounds; round++)
      runs.push({ client: await timeOf(countInScript), yardstick: await timeOf(countPlainly) })
    // The first ones only warm up.
    return runs.slice(2)
  },
})
