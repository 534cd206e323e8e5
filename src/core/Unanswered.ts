import { isAPIError } from './api/request'

/**
 * What has gone out from here, and nobody has said whether it got there: an answer can be lost though the server has done
 * what it was asked for. So what the server has and equals one of these is one's own.
 */
export class Unanswered<Thing> {
  /** `things` were there before a reload. */
  constructor(public things: readonly Thing[] = []) {}

  /** Sends one at a time. The thing is kept as soon as the request is made, so that whoever makes it can store it. */
  async send<Answer>(thing: Thing, request: () => Promise<Answer>): Promise<Answer> {
    const before = this.things
    this.things = [...before, thing]
    try {
      const answer = await request()
      // This is what the server has now, and no longer what was sent before.
      this.things = []
      return answer
    }
    catch (error) {
      if (isAPIError(error))
        this.things = before
      throw error
    }
  }
}
