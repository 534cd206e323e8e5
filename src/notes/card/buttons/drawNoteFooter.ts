/*
 * Draws the bottom of a note card: the client's name if there is one, the reactions and the row of
 * buttons. Each button's module says through `look` how it appears and through `press` what it
 * does. Clicks and the card's keys both end in `press` here, which finds the surroundings of the
 * note on the row element.
 */
import type { VNode } from 'vue'
import type { NoteView } from '../useNoteView'
import type { ButtonPress, NoteButton, NoteFooterProps } from './noteButton'
import type { Note } from '@/core/api/records/note'
import { h, inject } from 'vue'
import { appLink } from '@/core/router/appLink'
import { asText } from '@/core/text/asText'
import { drawReactionsViewer } from '@/notes/emoji/drawReactionsViewer'
import { drawMarkup } from '@/notes/markup/drawMarkup'
import { notePagePath } from '@/ui/display/userPaths'
import { currentClipPageKey } from '../surroundings'
import { menuButton } from './menuButton'
import { quoteButton } from './quoteButton'
import { reactButton } from './reactButton'
import { renoteButton } from './renoteButton'
import { replyButton } from './replyButton'
import { starButton } from './starButton'
import './noteFooter.css'

/** What people can do with a note, from left to right. */
const buttons = {
  reply: replyButton,
  renote: renoteButton,
  star: starButton,
  react: reactButton,
  quote: quoteButton,
  menu: menuButton,
}

type ButtonName = keyof typeof buttons

/**
 * Has to be called while a component renders, since `inject` needs one. Outside a clip page it
 * gives `null`.
 */
export function drawNoteFooter(props: NoteFooterProps): VNode {
  const note = props.view.shown.value
  return h('footer', { class: 'note-footer' }, [
    note.pruffoFor ? drawClient(note, note.pruffoFor) : undefined,
    drawReactionsViewer(note),
    drawButtons(note, { ...props, currentClipPage: inject(currentClipPageKey, null) }),
  ].filter(row => row !== undefined))
}

function drawClient(note: Note, name: string): VNode {
  return h('a', { key: 'client', class: 'client', ...appLink(notePagePath(note)) }, [drawMarkup({ text: name, nowrap: true })])
}

/** The row knows whose buttons it holds: so one listener does for all cards. */
interface ButtonRow extends HTMLElement {
  /**
   * What `press` adds itself is left out of the type.
   */
  owner: Omit<ButtonPress, 'button' | 'viaKeyboard'>
}

function drawButtons(note: Note, owner: ButtonRow['owner']): VNode {
  // The order of the entries in `buttons` is the order on screen.
  const drawn = Object.entries<NoteButton>(buttons).map(([name, { look }]) => drawButton(name, look(note)))
  // The dot in `.owner` makes Vue set a property on the element, so the object arrives as it is
  // and not as an attribute's text. Each drawing sets it anew.
  return h('div', { 'key': 'buttons', 'class': 'note-buttons', '.owner': owner, onClick }, drawn.filter(button => button !== undefined))
}

/**
 * A button without a look is left out. With the label `Reply`, a count of 3 is read aloud as
 * `Reply 3`; a count of 0 shows no number and adds none to the label.
 */
function drawButton(name: string, look: ReturnType<NoteButton['look']>): VNode | undefined {
  if (!look)
    return
  const { icon, tooltip, label = tooltip, count, ...attributes } = look
  return h('button', {
    'key': label,
    name,
    'class': `_button ${icon}`,
    'type': 'button',
    'aria-label': count ? `${label} ${count}` : label,
    'data-tooltip': tooltip,
    'data-tooltip-modifiers': 'noDelay bottom',
    ...attributes,
  }, count ? asText(count) : undefined)
}

/**
 * The promise is returned so that Vue handles its rejection like other errors of a listener.
 */
function onClick({ target }: MouseEvent): void | Promise<void> {
  // The target may be an element inside the button, or the gap between two, where nothing happens.
  const button = (target as Element).closest('button')
  if (button)
    return press(button, false)
}

/**
 * The card must have its row drawn already: callers read from the result without a check.
 */
const rowIn = (card: HTMLElement) => card.querySelector<ButtonRow>('.note-buttons')!

/** For the keys of a card. */
export function pressNoteButton(card: HTMLElement, name: ButtonName): void {
  // A button that's disabled or not drawn for this note ignores its key.
  const button = rowIn(card).querySelector<HTMLButtonElement>(`[name="${name}"]:enabled`)
  if (button)
    press(button, true)
}

export const noteViewOf = (card: HTMLElement): NoteView => rowIn(card).owner.view

/**
 * Relies on two things that `drawButton` and `drawButtons` set up: the button is a direct child of
 * the row, and its `name` is its key in `buttons`.
 */
function press(button: HTMLButtonElement, viaKeyboard: boolean): void | Promise<void> {
  const { owner } = button.parentElement as ButtonRow
  return buttons[button.name as ButtonName].press({ ...owner, button, viaKeyboard })
}
