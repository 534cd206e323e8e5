/*
 * Plays random series of writing, pressing, closing, reloading and posting from elsewhere, and
 * checks the form and the server after each step. The function live keeps a model beside the real
 * code: written is what the form should show, posted what the server should hold, and tried which
 * notes may have arrived without an answer. All series share one world and the same loaded pages,
 * so each begins by clearing the stores and ends by closing its form.
 */
import type { Fate } from '../../tests/pocketServer'
import type { NoteContent } from './noteContent'
import type { DriveFile } from '@/core/api/records/drive'
import type { UserLite } from '@/core/api/records/user'
import seedrandom from 'seedrandom'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, nextTick, shallowReactive } from 'vue'
import { attached } from '@/drive/attachments'
import { answer } from '../../instance/api'
import { fileFor } from '../../instance/drive/fileView'
import { newId } from '../../instance/ids'
import { createPerson, issueCredential } from '../../instance/users/people'
import { ownAccount } from '../../instance/users/profiles'
import { openPocketServer } from '../../tests/pocketServer'

const { world, fates, release, leave } = openPocketServer()
const { db } = world
const [me, bob] = ['me', 'bob'].map((username) => {
  const person = createPerson(world, { username })
  return { user: ownAccount(world, person), credential: issueCredential(db, person.id) }
})

// Vitest moves vi.mock above the imports, so the factories may touch me, bob and addFile only
// inside functions that run later.
vi.mock('@/drive/uploader', () => ({
  uploadToDrive: async (_content: Blob, _folder: null, name: string, _asItIs: true, credential: string) => addFile(credential === bob!.credential ? bob!.user.id : me!.user.id, name),
}))
vi.mock('@/core/account/storedAccounts', () => ({ belongsHere: () => true, findStoredAccount: async () => ({ token: bob!.credential }) }))

function addFile(userId: string, name: string): DriveFile {
  return fileFor(world, db.files.add({ id: newId(), userId, name, createdAt: '', type: 'image/png', md5: '', size: 1, isSensitive: false, blurhash: null, properties: {}, url: '', thumbnailUrl: null, comment: null, folderId: null, content: null } as never))
}

/** A page loads all of the code anew. */
async function loadPage() {
  vi.resetModules()
  const [{ useNoteDraft }, { initialContent }, { noteBody }] = await Promise.all([import('./useNoteDraft'), import('./noteContent'), import('./noteBody')])
  return function openForm() {
    // Stopping the scope stands in for unmounting: it runs the onScopeDispose of useNoteDraft,
    // which closes the draft.
    const scope = effectScope(true)
    const content = shallowReactive(initialContent({}))
    const draft = scope.run(() => useNoteDraft({}, content, content => noteBody(content, { hashtags: '', namesPlatform: false })))!
    return { content, draft, close: () => scope.stop() }
  }
}

const account = JSON.stringify({ ...me!.user, token: me!.credential })
localStorage.setItem('account', account)
/**
 * Four pages allow three reloads in a series. Every series starts again at the first, so what
 * their modules hold outlasts a series.
 */
const pages = [await loadPage(), await loadPage(), await loadPage(), await loadPage()]
const [swan, ...photos] = ['swan.png', 'otter.png', 'heron.png'].map(name => attached(addFile(me!.user.id, name)))

beforeEach(() => {
  // Only the clock is faked. The real setImmediate must go on running, or quiet would never
  // resolve.
  vi.useFakeTimers({ toFake: ['Date'] })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})
afterEach(() => vi.useRealTimers())

/** All that answers at once has answered then. */
const quiet = () => new Promise(resolve => setImmediate(resolve))

/** Clocks differ by some seconds: nobody writes the same again that soon, and loses two answers. */
const aWhile = 20_000

/** What people see of a note, while it's written and when it stands there. */
interface Seen { by: string, text: string, files: string, cw: string | null, visibility: string }

function seenOf(content: NoteContent): Seen {
  return {
    by: content.account ? 'bob' : 'me',
    text: content.text,
    files: content.files.map(({ name }) => name).join(),
    cw: content.useCw ? content.cw ?? '' : null,
    visibility: content.visibility,
  }
}

/** One person at one form, and on the phone. `people` is what they expect. */
async function live(seed: number) {
  // The seed settles every choice, so a failed series can be played again. One more or one less
  // call of random or pick changes all that follows it.
  const random = seedrandom(String(seed))
  const pick = <T>(...choices: T[]): T => choices[Math.floor(random() * choices.length)]!
  const log: string[] = []
  localStorage.clear()
  sessionStorage.clear()
  localStorage.setItem('account', account)
  db.notes.filter(() => true).forEach(({ id }) => db.notes.delete(id))
  fates.clear()

  let page = 0
  let form = pages[0]!()
  await form.draft.started
  const shown = () => seenOf(form.content)

  const empty: Seen = { by: 'me', text: '', files: '', cw: null, visibility: 'public' }
  /** what stands in the form, and on the server */
  let written = empty
  const posted: string[] = []
  /** what has been sent of this note without an answer, with what was posted before */
  let tried = new Map<string, number>()
  /** a warning stays behind in the form when its note has gone */
  let leftCw: string | null = null
  let isSending = false

  // Looks only from the place where posted ended at the first attempt, so an equal note from
  // before doesn't count. A note that was never tried searches from Infinity and isn't found.
  const isThere = (note: Seen) => posted.includes(JSON.stringify(note), tried.get(JSON.stringify(note)) ?? Infinity)
  // Text, files and the other account go with the posted note, while the warning and the
  // visibility stay in the form.
  const hasEnded = () => {
    tried = new Map()
    leftCw = written.cw
    written = { ...written, text: '', files: '', by: 'me' }
  }

  async function press() {
    const ask = pick<Fate>('answered', 'answered', 'answered', 'lost')
    const create = pick<Fate>('answered', 'lost', 'unanswered', 'unanswered', 'refused', 'slow')
    fates.set('users/notes', ask).set('notes/create', create)
    log.push(`press: ${create}, asking is ${ask}`)
    // Not awaited, as a slow answer comes only in a later step. Lost and refused requests may
    // reject, which is expected here.
    form.draft.started.then(held => held.post()).catch(() => {})
    await quiet()
    const key = JSON.stringify(written)
    // An earlier attempt may have arrived, and the server can't be asked: nothing is sent, and the
    // form keeps its note.
    if (tried.has(key) && ask === 'lost')
      return
    if (isThere(written))
      return hasEnded()
    // A refused note can't have arrived. For others the first attempt's place is kept: with two
    // notes posted before, the key stays at 2 however often it is pressed, and a copy at index 2
    // or later ends the note.
    if (create !== 'refused' && !tried.has(key))
      tried.set(key, posted.length)
    // Unanswered and slow notes do reach the server; the form just doesn't hear of it yet.
    if (create !== 'lost' && create !== 'refused')
      posted.push(key)
    if (create === 'answered' || (create === 'unanswered' && ask === 'answered'))
      hasEnded()
    isSending = create === 'slow'
  }

  async function open(isNewPage: boolean) {
    const ask = pick<Fate>('answered', 'answered', 'lost')
    fates.set('users/notes', ask)
    log.push(`${isNewPage ? 'reload' : 'close and open'}, asking is ${ask}`)
    if (isNewPage) {
      leave()
      vi.advanceTimersByTime(aWhile)
      page++
      // Nobody waits for the slow answer any more. Its note is already in posted and tried, so
      // from here on it counts like an unanswered one.
      isSending = false
    }
    else {
      form.close()
    }
    form = pages[page]!()
    await form.draft.started
    await quiet()
    // A warning left over from a posted note isn't a draft by itself, but one written since then
    // is.
    const isDraft = written.text || written.files || (written.cw && written.cw !== leftCw)
    // The note is still on its way, so the model stays as it is until the answer comes and
    // hasEnded runs.
    if (isSending)
      return
    leftCw = null
    if (!isDraft || (ask === 'answered' && isThere(written))) {
      written = empty
      tried = new Map()
    }
  }

  // Half of the draws give the same text, which the phone can post too, so that equal notes meet
  // often.
  const writeText = () => written.text = pick('', 'Good morning', 'Good morning', 'Good evening')
  const changeFiles = () => written.files = pick('', 'otter.png', 'heron.png', 'otter.png,heron.png')
  const steps: (() => unknown)[] = [
    writeText,
    writeText,
    writeText,
    changeFiles,
    changeFiles,
    () => written.cw = pick(null, 'Animals'),
    () => written.visibility = pick('public', 'followers'),
    () => written.by = pick('me', 'bob'),
  ]
  for (let step = 0; step < 25; step++) {
    vi.advanceTimersByTime(pick(0, 1000, 60_000))
    const what = random()
    if (what < 0.15) {
      await open(page + 1 < pages.length && pick(true, false))
    }
    else if (isSending) {
      log.push('the answer comes')
      release()
      await quiet()
      isSending = false
      hasEnded()
    }
    else if (what < 0.2) {
      vi.advanceTimersByTime(aWhile)
      const note = { ...empty, ...pick({ text: 'Good morning' }, { files: 'swan.png' }) }
      log.push(`phone: ${note.text}${note.files}`)
      await answer({ ...world, me: db.people.get(me!.user.id)!, ip: '' }, 'notes/create', note.text ? { text: note.text } : { fileIds: [swan!.id] })
      posted.push(JSON.stringify(note))
      vi.advanceTimersByTime(aWhile)
    }
    else if (what < 0.6 && (written.text || written.files)) {
      await press()
    }
    else {
      // A copy, because written can be the very object empty, which the step below would otherwise
      // change for the rest of the series.
      written = { ...written }
      pick(...steps)()
      log.push(`write ${JSON.stringify(written)}`)
      Object.assign(form.content, {
        text: written.text,
        files: photos.filter(({ name }) => written.files.includes(name)),
        useCw: written.cw !== null,
        cw: written.cw,
        visibility: written.visibility,
        account: written.by === 'me' ? null : bob!.user as UserLite,
      })
      await nextTick()
      // Emptying the form gives up the earlier attempts: the same text written afterwards is a new
      // note and is posted again.
      if (!written.text && !written.files) {
        tried = new Map()
        vi.advanceTimersByTime(aWhile)
      }
    }
    // Notes are compared as strings, so these properties must keep the order they have in empty. A
    // note posted twice shows up as one entry too many.
    const there = db.notes.filter(() => true).map(({ userId, text, fileIds, cw, visibility }) => JSON.stringify({
      by: userId === me!.user.id ? 'me' : 'bob',
      text: text ?? '',
      files: fileIds.map(id => db.files.get(id)!.name).join(),
      cw,
      visibility,
    } satisfies Seen))
    expect({ shown: shown(), there }, [`series ${seed}`, ...log].join('\n')).toEqual({ shown: written, there: posted })
  }
  // Answers still held back are let out now, so that they don't reach into the next series.
  form.close()
  release()
  await quiet()
}

it('posts what people press for, once, whatever becomes of the answers', async () => {
  // SERIES is the end, not a count: FROM=17 with SERIES=18 plays series 17 alone.
  for (let seed = Number(process.env.FROM ?? 0); seed < Number(process.env.SERIES ?? 500); seed++)
    await live(seed)
})
