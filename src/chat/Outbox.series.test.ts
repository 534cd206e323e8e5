import type { Fate } from '../../tests/pocketServer'
import type { ChatContent } from './chatContent'
import type { DriveFile } from '@/core/api/records/drive'
import type { MessagingMessage } from '@/core/api/records/messaging'
import seedrandom from 'seedrandom'
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { attachable, attached, isComing, uploading } from '@/drive/attachments'
import { answer } from '../../instance/api'
import { newId } from '../../instance/ids'
import { createPerson, issueCredential, userLite } from '../../instance/users/people'
import { ownAccount } from '../../instance/users/profiles'
import { openPocketServer } from '../../tests/pocketServer'

const showError = vi.hoisted(() => vi.fn())
vi.mock('@/core/popups/dialogs', () => ({ showError }))

const { world, fates, release, leave } = openPocketServer()
const { db } = world
const [me, ben] = ['me', 'ben'].map(username => createPerson(world, { username }))
const account = JSON.stringify({ ...ownAccount(world, me!), token: issueCredential(db, me!.id) })
localStorage.setItem('account', account)

/** A page loads all of the code anew. */
async function loadPage() {
  vi.resetModules()
  return (await import('./Outbox')).outboxOf
}
const pages = [await loadPage(), await loadPage(), await loadPage(), await loadPage()]

/** All that answers at once has answered then. */
const quiet = () => new Promise(resolve => setImmediate(resolve))

/** Counts the lines of some texts, and files by their names. */
function counted(pieces: string[]): Record<string, number> {
  const counts: Record<string, number> = {}
  for (const piece of pieces.flatMap(text => text.split('\n')).filter(Boolean))
    counts[piece] = (counts[piece] ?? 0) + 1
  return counts
}

/** Somebody chats, and for each line and each file there is one in the conversation in the end, or none if they took it away. */
async function live(seed: number) {
  const random = seedrandom(String(seed))
  const pick = <T>(...choices: T[]): T => choices[Math.floor(random() * choices.length)]!
  const log = [`series ${seed}`]
  const chat = { id: `direct-${ben!.id}-${seed}`, type: 'direct' as const, participant: userLite(world, ben!) }
  localStorage.clear()
  sessionStorage.clear()
  localStorage.setItem('account', account)
  db.messages.filter(() => true).forEach(({ id }) => db.messages.delete(id))
  fates.clear()

  let page = 0
  let files = 0
  /** Some have a number, to tell their order; a text that waits for a file is overtaken by others. */
  let lines = 0
  const overtaken = new Set<string>()
  let box = await pages[0]!(chat)
  let wanted: string[] = []
  let arrivals: (() => void)[] = []
  /** what people have sent, and weren't told that it has failed */
  let asked: string[] = []
  /** how many of the partner's messages nobody had read when the conversation was left */
  let unread = 0

  const asMe = { ...world, me: me!, ip: '' }
  const there = () => db.messages.filter(({ userId }) => userId === me!.id).flatMap(({ text, fileId }) => [text ?? '', db.files.get(fileId)?.name ?? ''])
  const piecesOf = ({ text, files }: ChatContent) => [text, ...attachable(files).map(({ name }) => name)]
  const countUnread = () => db.messages.filter(({ userId, isRead }) => userId === ben!.id && !isRead).length
  const look = () => {
    unread = 0
    box.off('tried').on('tried', () => {})
    window.dispatchEvent(new Event('keydown'))
  }
  const contents = () => [box.content, ...box.returning, ...box.waiting]
  const standing = () => contents().flatMap(piecesOf)

  showError.mockImplementation(() => {
    asked = [...there(), ...box.waiting.filter(({ files: [file] }) => file && isComing(file)).flatMap(piecesOf)]
  })

  const steps: Record<string, () => unknown> = {
    write() {
      const line = pick('ok', 'ok', 'and?', String(++lines))
      wanted.push(line)
      box.content.text = [box.content.text, line].filter(Boolean).join('\n')
    },
    'change and change back': async function () {
      const { text } = box.content
      box.content.text += 'x'
      await nextTick()
      box.content.text = text
    },
    'attach a file': function () {
      const name = `${++files}.png`
      const file = { id: newId(), userId: me!.id, name, url: '', thumbnailUrl: null } as never as DriveFile
      db.files.add(file as never)
      const isRefused = random() < 0.2
      wanted.push(name)
      box.attach([random() < 0.5
        ? attached(file)
        : uploading(name, new Promise(resolve => arrivals.push(() => {
            if (isRefused)
              wanted = wanted.filter(piece => piece !== name)
            resolve(isRefused ? null : file)
          })))])
    },
    'a file arrives': () => arrivals.shift()?.(),
    'take a file away': function () {
      const file = pick(...[box.content, ...box.waiting].flatMap(({ files }) => files))
      if (!file || there().includes(file.name) || box.waiting[0]?.files[0] === file)
        return
      wanted = wanted.filter(piece => piece !== file.name)
      box.remove(file)
    },
    'empty the composer': function () {
      // Of what waits for a file, some may be there already.
      if ([...box.returning, ...box.waiting].some(({ unanswered }) => unanswered.length))
        return
      Object.assign(box.content, { text: '', files: [] })
      // Clocks differ by some seconds: nobody writes the same again that soon, and loses two answers.
      vi.advanceTimersByTime(20_000)
      wanted = [...there(), ...standing()]
    },
    'the list comes': async () => {
      look()
      box.recognise((await answer(asMe, 'messaging/messages', { userId: ben!.id, limit: 100 }) as MessagingMessage[]).reverse())
    },
    'go elsewhere': () => {
      unread = countUnread()
      box.off('tried')
    },
    'the partner writes': () => answer({ ...world, me: ben!, ip: '' }, 'messaging/messages/create', { userId: me!.id, text: 'ok' }),
    async reload() {
      if (page + 1 === pages.length)
        return
      leave()
      vi.advanceTimersByTime(20_000)
      // What was on its way into the drive has to be chosen again.
      const coming = contents().flatMap(({ files }) => files).filter(({ file }) => !file)
      wanted = wanted.filter(piece => !coming.some(({ name }) => name === piece))
      arrivals = []
      asked = there()
      box = await pages[++page]!(chat)
    },
  }

  async function press(create: Fate, ask: Fate, further = pick(0, 0, 1, 2)) {
    fates.set('messaging/messages/create', create).set('messaging/messages', ask)
    log.push(`press: ${create}, asking is ${ask}`)
    look()
    // Whoever presses the button leaves the field.
    box.setComposing(false)
    if (box.content.text.trim() || box.content.files.length)
      box.send()
    // They may write on before the answer is there.
    for (; further > 0; further--) {
      steps.write!()
      box.send()
    }
    asked = [...there(), ...standing()]
    box.waiting.filter(({ files }) => files.some(isComing)).forEach(({ text }) => text.split('\n').forEach(line => overtaken.add(line)))
    box.setComposing(random() < 0.5)
    await quiet()
  }

  for (let step = 0; step < 25; step++) {
    vi.advanceTimersByTime(pick(0, 1000, 60_000))
    const name = pick('press', 'press', 'write', 'write', 'a file arrives', ...Object.keys(steps))
    if (random() < 0.5)
      release()
    // The server is well again.
    if (random() < 0.5)
      fates.clear()
    await quiet()
    if (name === 'press') {
      await press(pick('answered', 'unanswered', 'unanswered', 'lost', 'refused', 'slow'), pick('answered', 'answered', 'lost'))
    }
    else {
      await steps[name]!()
      log.push(`${name}: ${JSON.stringify(box.content.text)}`)
      await quiet()
    }
    const [expected, isThere, all] = [counted(wanted), counted(there()), counted([...there(), ...standing()])]
    const sent = counted(asked)
    const unasked = Object.keys(isThere).filter(piece => isThere[piece]! > (sent[piece] ?? 0))
    const twice = Object.keys(isThere).filter(piece => isThere[piece]! > (expected[piece] ?? 0))
    const lost = Object.keys(expected).filter(piece => expected[piece]! > (all[piece] ?? 0))
    expect({ twice, lost, unasked }, log.join('\n')).toEqual({ twice: [], lost: [], unasked: [] })
    const numbers = there().flatMap(text => text.split('\n')).filter(line => Number(line) && !overtaken.has(line)).map(Number)
    expect(numbers, log.join('\n')).toEqual(numbers.toSorted((a, b) => a - b))
    expect(countUnread(), `nobody looks after ${log.join('\n')}`).toBeGreaterThanOrEqual(unread)
  }

  fates.clear()
  release()
  arrivals.forEach(arrive => arrive())
  await quiet()
  await press('answered', 'answered', 0)
  await press('answered', 'answered', 0)
  expect({ there: counted(there()), left: standing().filter(Boolean) }, log.join('\n')).toEqual({ there: counted(wanted), left: [] })
}

it('brings each line and file into the conversation, once, whatever becomes of the answers', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // Nobody answers two equal lines, and only one of them has got there.
  await live(12882)
  for (let seed = Number(process.env.FROM ?? 0); seed < Number(process.env.SERIES ?? 300); seed++)
    await live(seed)
  vi.useRealTimers()
})
