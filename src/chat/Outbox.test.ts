/*
 * Drives an Outbox through deliveries that the tests settle by hand, so that its state can be
 * checked between sending and answer. The helper `outbox` records what goes out in `sent` and how
 * to end it in `ends`; both grow together, so `ends[1]` settles `sent[1]`. A delivery ends
 * accepted, refused by the server (`refusal`) or without an answer (`lost`). After a lost one, the
 * list `there` or a call of `recognise` shows whether the message has arrived after all.
 */
import type { Outgoing } from './chatContent'
import type { DriveFile } from '@/core/api/records/drive'
import type { MessagingMessage } from '@/core/api/records/messaging'
import { beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { $i } from '@/core/account/account'
import { APIClient } from '@/core/api/request'
import { showError } from '@/core/popups/dialogs'
import { attached, uploading } from '@/drive/attachments'
import { loadFurtherTexts, loadLanguage } from '@/locales/i18n'
import { Outbox } from './Outbox'

vi.mock('@/core/account/account', () => ({ $i: { id: 'me' } }))
vi.mock('@/core/popups/dialogs', () => ({ showError: vi.fn() }))

// A failed delivery reads its title from the loaded texts, even though `showError` is mocked.
beforeAll(() => Promise.all([loadLanguage('en-US'), loadFurtherTexts()]))
// The outboxes here share the conversation id 'a', so a draft left in storage would open in the
// next test's composer.
beforeEach(() => localStorage.clear())

const lost = new TypeError('Failed to fetch')
/**
 * The client's own error for an answer with status 400: the outbox must tell it from `lost`, after
 * which a message may still have arrived.
 */
const refusal = await new APIClient({ origin: '', fetch: async () => new Response('{"error":{"code":"NO"}}', { status: 400 }) }).request('meta', {}).catch(error => error)
const file = (id: string) => ({ id, name: id }) as DriveFile
const arrived = (id: string, text: string, userId = $i!.id) => ({ id, userId, text, createdAt: new Date().toISOString(), file: null, reply: null }) as MessagingMessage

/** An outbox whose deliveries end as the test says. `there` is what the server lists, newest first. */
async function outbox(there: MessagingMessage[] = [], page = { Outbox }) {
  const sent: Outgoing[] = []
  const ends: { accept: (id?: string) => Promise<void>, fail: (error: unknown) => Promise<void> }[] = []
  const box = await new page.Outbox('a', message => new Promise((resolve, reject) => {
    sent.push(message)
    const end = (settle: () => void) => {
      settle()
      // Waits for a timer, so that the promise callbacks behind the answer have run and the next
      // message has gone out before the test looks.
      return new Promise<void>(resolve => setTimeout(resolve))
    }
    ends.push({
      accept: (id = '') => end(() => resolve({ id })),
      fail: error => end(() => reject(error)),
    })
  }), async () => there).open()
  // The outbox asks for the list after a lost answer only while somebody listens to 'tried'.
  box.on('tried', () => {})
  const write = (text: string, files: DriveFile[] = []) => {
    box.content.text = text
    box.attach(files.map(attached))
    box.send()
  }
  return { box, sent, ends, write, texts: () => sent.map(({ text = '' }) => text) }
}

function nextPage() {
  // Evaluates the module anew, as a page start does, while localStorage keeps the drafts.
  vi.resetModules()
  return import('./Outbox')
}

it('sends one after the other, a message for each file', async () => {
  const { sent, ends, write, texts } = await outbox()
  write(' first ', [file('a'), file('b')])
  write('second')
  expect(texts()).toEqual(['first'])
  await ends[0]!.accept()
  await ends[1]!.accept()
  // The second file went out without text, since the accepted message took 'first' with it, and
  // still came before 'second'.
  expect(texts()).toEqual(['first', '', 'second'])
  expect(sent.map(({ fileId }) => fileId)).toEqual(['a', 'b', undefined])
  expect(localStorage).toHaveLength(1)
  await ends[2]!.accept()
  expect(localStorage).toHaveLength(0)
})

it('gives back what failed and all that waited behind it, in front of what has been typed since', async () => {
  const { box, ends, write } = await outbox()
  write('first')
  write('second', [file('a')])
  box.content.text = 'third'
  await ends[0]!.fail(refusal)
  expect(box.content).toMatchObject({ text: 'first\nsecond\nthird', files: [{ id: 'a' }] })
  expect(showError).toHaveBeenCalledOnce()
})

it.each([
  ['goes with it', file('a'), ['more', 'hello'], ''],
  ['gives its text back when it\'s refused', null, ['more'], 'hello'],
])('a picture that is on its way when its message is sent holds up no other text, and %s', async (_what, uploaded, sent, left) => {
  const { box, ends, write, texts } = await outbox()
  let arrive = (_file: DriveFile | null) => {}
  box.attach([uploading('a.png', new Promise(resolve => arrive = resolve))])
  write('hello')
  write('more')
  await vi.waitFor(() => expect(texts()).toEqual(['more']))
  // This answers 'more', the first to be delivered. A refused upload leads to no second delivery,
  // hence the optional call further down.
  await ends[0]!.accept()
  arrive(uploaded)
  await vi.waitFor(() => expect(texts()).toEqual(sent))
  await ends[1]?.accept()
  await vi.waitFor(() => expect(box.content).toMatchObject({ text: left, files: [] }))
})

it('keeps what is on its way for the next start, unless it has arrived', async () => {
  const { box, write } = await outbox()
  // Heard before sending, so message 1 is older than the 'hello' written next and can't be taken
  // for it.
  box.recognise([arrived('1', 'hello')])
  write('hello')
  write('more')
  const next = (await outbox([], await nextPage())).box
  expect(next.content.text).toBe('hello\nmore')
  next.recognise([arrived('1', 'hello')])
  next.recognise([arrived('1', 'hello'), arrived('2', 'hello', 'somebody')])
  expect(next.content.text).toBe('hello\nmore')
  // Message 3 is later and from the same user: its line is taken out of 'hello\nmore', which
  // leaves 'more'.
  next.recognise([arrived('1', 'hello'), arrived('3', 'hello')])
  expect(next.content.text).toBe('more')
  window.dispatchEvent(new Event('pagehide'))
  expect((await outbox([], await nextPage())).box.content.text).toBe('more')
})

// Only whole lines are taken out: 'hello' is one in 'hello\nyou' but not in 'hello you'. After a
// refusal nothing is left unanswered, so a message that reads the same changes nothing.
it.each([
  ['clears the text', 'hello', lost, 'hello', ''],
  ['leaves what has been typed since', 'hello', lost, 'hello\nyou', 'you'],
  ['leaves a text that was changed', 'hello', lost, 'hello you', 'hello you'],
  ['knows a refused one for sure', 'hello', refusal, 'hello', 'hello'],
])('when a message has arrived though its answer was lost: %s', async (_what, text, error, now, then) => {
  const { box, ends, write } = await outbox()
  write(text)
  await ends[0]!.fail(error)
  expect(box.content.text).toBe(text)
  box.content.text = now
  box.recognise([arrived('5', text)])
  expect(box.content.text).toBe(then)
})

it('looks whether a message has arrived when its answer is lost, and takes no earlier one for it that reads the same', async () => {
  const there: MessagingMessage[] = []
  const { box, ends, write, texts } = await outbox(there)
  write('ok')
  await ends[0]!.accept('3')
  write('ok')
  write('and?')
  // The first one, told late.
  box.recognise([arrived('3', 'ok')])
  there.push(arrived('4', 'ok'), arrived('3', 'ok'))
  await ends[1]!.fail(lost)
  // Message 3 already stands for the first 'ok', so the second is matched with 4. It counts as
  // sent, and the queue goes on to 'and?' instead of giving both back.
  expect([box.content.text, ...texts()]).toEqual(['', 'ok', 'ok', 'and?'])
  await ends[2]!.fail(lost)
  box.recognise(there.toReversed())
  expect(box.content.text).toBe('and?')
})

it('lists no messages while nobody looks, which would mark them as read, and heeds what the stream has told', async () => {
  const { box, ends, write } = await outbox([arrived('5', 'hello'), arrived('4', 'hi')])
  box.off('tried')
  write('hi')
  box.recognise([arrived('4', 'hi')])
  // Message 4 was recognised while the delivery was still open, so nothing is left to ask for and
  // the lost answer gives nothing back.
  await ends[0]!.fail(lost)
  expect(box.content.text).toBe('')
  write('hello')
  await ends[1]!.fail(lost)
  // The list has this message, but without a listener it isn't asked for, so the text returns
  // until `recognise` hears of it.
  expect(box.content.text).toBe('hello')
  box.recognise([arrived('5', 'hello')])
  expect(box.content.text).toBe('')
})

it('doesn\'t disturb an input method', async () => {
  const { box, ends, write } = await outbox()
  write('first')
  box.setComposing(true)
  box.content.text = 'に'
  await ends[0]!.fail(refusal)
  expect(box.content.text).toBe('に')
  box.content.text = '日'
  box.setComposing(false)
  // The text is joined when composing ends, not when the delivery fails, so it takes in '日' rather
  // than 'に'.
  expect(box.content.text).toBe('first\n日')
})

it('sends nothing that has failed before people ask for it again', async () => {
  const { box, ends, write, texts } = await outbox()
  let arrive = (_file: DriveFile | null) => {}
  box.attach([uploading('a.png', new Promise(resolve => arrive = resolve))])
  write('look')
  write('first')
  await vi.waitFor(() => expect(texts()).toEqual(['first']))
  box.setComposing(true)
  // While composing, 'first' can't return to the composer yet. It has left the waiting ones all
  // the same, so the arriving file sends only 'look'.
  await ends[0]!.fail(refusal)
  arrive(file('a'))
  await vi.waitFor(() => expect(texts()).toEqual(['first', 'look']))
  await ends[1]!.accept()
  expect(texts()).toEqual(['first', 'look'])
  box.setComposing(false)
  expect(box.content.text).toBe('first')
})
