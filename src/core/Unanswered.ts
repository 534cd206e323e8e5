import { isAPIError } from './api/request'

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
