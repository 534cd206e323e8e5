/*
 * Tells the people in a conversation who is writing at the moment. A 'typing' message puts the
 * sender's window into a shared set and starts a timer; the timer or the closing of the window
 * takes it out again. After each such change tellTypers sends the whole list of writers to the
 * windows concerned, so clients replace what they had.
 */
import type { OpenChannel } from '../stream/stream'
import type { Person } from '../users/records'
import type { World } from '../world'
import { isIgnoring } from '../following/relations'
import { forMembers } from '../stream/stream'
import { userLite } from '../users/people'
import { findConversation } from './messages'

type Window = OpenChannel<'messaging', Person>

/** How long somebody counts as writing after the client has said so. */
const typingTime = 5000
const typing = new WeakSet<Window>()

/** A conversation on somebody's screen: the others see who is writing. */
export const messaging = forMembers<'messaging'>((window, world) => {
  // Called for its failure: whoever isn't in the group can't open the channel.
  if (window.params.group)
    findConversation(world.db, window.me, { groupId: window.params.group })

  let pause: ReturnType<typeof setTimeout>
  function stopTyping() {
    clearTimeout(pause)
    // True only if the window was in the set, so closing one in which nobody wrote sends nothing.
    if (typing.delete(window))
      tellTypers(world, window)
  }
  return {
    messages: {
      typing() {
        clearTimeout(pause)
        pause = setTimeout(stopTyping, typingTime)
        typing.add(window)
        tellTypers(world, window)
      },
    },
    leave: stopTyping,
  }
})

function tellTypers(world: World, changed: Window) {
  const windows = [...world.stream.openChannels('messaging')] as Window[]
  // One's own other windows don't count, nor does somebody who is ignored. For two people each
  // window must name the other.
  const hears = (one: Window, other: Window) => one.me !== other.me && !isIgnoring(world.db, one.me.id, other.me.id) && (other.params.group
    ? other.params.group === one.params.group
    : other.params.otherparty === one.me.id && one.params.otherparty === other.me.id)
  for (const window of windows.filter(window => hears(window, changed))) {
    // A set of people, so somebody who writes in two windows is listed once.
    const typers = new Set(windows.filter(other => typing.has(other) && hears(window, other)).map(({ me }) => me))
    window.send('typers', [...typers].map(person => userLite(world, person)))
  }
}
