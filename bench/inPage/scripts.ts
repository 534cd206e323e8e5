import { LumiScript } from '../../src/scripting/language/LumiScript'
import { parse } from '../../src/scripting/language/parser/parse'

const turns = 100_000
const rounds = 9

async function addOne(n: number): Promise<number> {
  return n + 1
}

async function countPlainly(): Promise<void> {
  let n = 0
  for (let turn = 0; turn < turns; turn++)
    n = await addOne(n)
}

/** A program as the scratchpad runs it. */
async function countInScript(): Promise<void> {
  await new LumiScript({}, { log: () => {} }).exec(parse(`$n <- 0 ~ ${turns} { n <- (n + 1) }`))
}

async function timeOf(count: () => Promise<void>): Promise<number> {
  const start = performance.now()
  await count()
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
