import { isAPIError } from '../api/request'

/**
 * What has gone out from here, and nobody has said whether it got there: an answer can be lost though the server has done
 * what it was asked for. So what the server has and equals one of these is one's own.
 */
export class Unanswered<Thing> {
  /** `things` were there before a reload. */
  constructor(public things: readonly Thing[] = []) {}

  /** The thing counts from the moment of the call. The request may also give `false`, when nothing went out after all. */
  async send<Answer>(thing: Thing, request: () => Promise<Answer>): Promise<Answer> {
    this.things = [...this.things, thing]
    try {
      const answer = await request()
      // This is what the server has now, and no longer what was sent before.
      this.things = answer === false ? this.without(thing) : this.things.slice(this.things.indexOf(thing) + 1)
      return answer
    }
    catch (error) {
      if (isAPIError(error))
        this.things = this.without(thing)
      throw error
    }
  }

  private without(thing: Thing): readonly Thing[] {
    return this.things.filter(other => other !== thing)
  }
}

/** Knows something new again that the server has made though nobody has heard of it. It's newer than all that was there before the first try. */
export class NewThing<Thing extends { id: string }> {
  /** the id of the newest thing at that time */
  before: string | undefined

  /** `list` gives the latest things of the kind. */
  constructor(private readonly list: () => Promise<readonly Thing[]>) {}

  /** To be asked before each try. */
  async find(isIt: (thing: Thing) => boolean): Promise<Thing | undefined> {
    const things = await this.list()
    const before = this.before ??= ['', ...things.map(({ id }) => id)].sort().at(-1)!
    return things.find(thing => thing.id > before && isIt(thing))
  }
}

/** When something went out. Whatever the server had by then is something else. */
export interface Sending {
  /** by the server's time */
  since: number
  /** the id of the newest record that was known; an empty one stands for none */
  after: string
}

interface Listed {
  id: string
  createdAt: string
}

/** Clocks differ by a few seconds. */
export const isLater = ({ id, createdAt }: Listed, { since, after }: Sending): boolean => id > after && Date.parse(createdAt) > since - 10_000

/** Looks for what was sent in a list of the server's, which begins with the newest. */
export async function findSent<Item extends Listed>(sending: Sending, ask: (page: { limit: number, untilId?: string }) => Promise<Item[]>, isSent: (item: Item) => boolean): Promise<Item | undefined> {
  const limit = 100
  for (let untilId: string | undefined; ;) {
    const page = await ask({ limit, ...(untilId ? { untilId } : {}) })
    const later = page.filter(item => isLater(item, sending))
    const found = later.find(isSent)
    if (found || later.length < limit)
      return found
    untilId = later.at(-1)!.id
  }
}
