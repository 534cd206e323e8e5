import { LumiScript } from '../../src/scripting/language/LumiScript'
import { parse } from '../../src/scripting/language/parser/parse'
import { valToJs } from '../../src/scripting/language/plainData'

const turns = 100_000
const rounds = 9
/** One plain loop is over before the machine turns to anything else: so many take as long as the script. */
const plainLoops = 15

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

async function timeOf(count: () => Promise<number>, times = 1): Promise<number> {
  const start = performance.now()
  for (let time = 0; time < times; time++) {
    // Whatever nobody looks at, the compiler may leave out.
    if (await count() !== turns)
      throw new Error('It hasn\'t counted to the end.')
  }
  return (performance.now() - start) / times
}

Object.assign(window, {
  async countBothWays() {
    const runs = []
    for (let round = 0; round < rounds; round++)
      runs.push({ client: await timeOf(countInScript), yardstick: await timeOf(countPlainly, plainLoops) })
    // The first ones only warm up.
    return runs.slice(2)
  },
})
