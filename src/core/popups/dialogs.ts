import type { Ref } from 'vue'
import type { DialogOptions, DialogResult, SelectGroup, SelectItem } from './dialogOptions'
import type { MenuItem } from './menuItem'
import type { Endpoint, Params, Result } from '@/core/api/endpoints'
import { ref } from 'vue'
import { errorText } from '@/core/api/errorText'
import { apiRequest, isAPIError, isSignedOut } from '@/core/api/request'
import { requestDeletion } from '@/core/api/requestDeletion'
import { globalEvents } from '../events'
import { plain } from '../text/plain'
import { elementOf, openPopup, popups, untilClosed } from './popupLayer'

// Messages, questions, menus and progress. Their code is loaded when they are first opened.
// Pickers and windows stand with what they show: `pickUser` in `users/`, `pickFile` in `drive/`.
// Those of people, emojis and GIFs never settle without a choice: whoever waits for them simply doesn't go on.

export type { DialogOptions, DialogResult, SelectGroup, SelectItem } from './dialogOptions'

/** Opens the general dialog, which the signal can take away again. Most callers have a function of their own below. */
export function openDialog<T>(options: DialogOptions, signal?: AbortSignal): Promise<DialogResult<T>> {
  return new Promise((resolve) => {
    untilClosed((closed) => {
      signal?.addEventListener('abort', closed, { once: true })
      return openPopup('OvDialog', options, { done: result => resolve(result as DialogResult<T>), closed })
    })
      // Without an answer: it had buttons of its own, or couldn't be shown.
      .then(() => resolve({ canceled: true }))
  })
}

// ---- Messages

export async function showAlert(options: DialogOptions): Promise<void> {
  await openDialog(options)
}

interface ShownError {
  reading: Promise<void>
  /** What looks then whether it got there nevertheless. */
  looks: Set<() => unknown>
}

/** The errors that are being read, by what they say. */
const errors = new Map<string, ShownError>()
const lookEverywhere = (): unknown => globalEvents.emit('answerLost')

/**
 * Says what went wrong, once for all that fails alike meanwhile. Whoever has to sign in again can do so at once.
 * Where nobody has told whether it got there, all that's shown is asked for again, unless the caller knows what it concerns.
 */
export function showError(error: unknown, options: DialogOptions = {}, look = lookEverywhere): Promise<void> {
  console.error(error)
  if (isSignedOut(error))
    return import('../account/accountEntries').then(({ renewSignIn }) => renewSignIn(error))
  const alert = { type: 'error', text: plain(errorText(error)), ...options } as const
  const key = JSON.stringify(alert)
  let shown = errors.get(key)
  if (!shown) {
    const looks: ShownError['looks'] = new Set()
    const reading = showAlert(alert).finally(() => {
      errors.delete(key)
      looks.forEach(look => look())
    })
    shown = { reading, looks }
    errors.set(key, shown)
  }
  if (!isAPIError(error))
    shown.looks.add(look)
  return shown.reading
}

/** Says so when something fails. Returns the promise that it was given. */
export function tellingFailure<T>(promise: Promise<T>): Promise<T> {
  promise.catch(error => showError(error))
  return promise
}

/** A check mark for a second. */
export function showSuccess(): Promise<void> {
  const showing = ref(true)
  setTimeout(() => showing.value = false, 1000)
  return new Promise((resolve) => {
    openPopup('OvWaitingDialog', { success: true, showing }, { done: () => resolve() }, 'closed')
  })
}

/** Stays until the page is left, as it's shown just before a reload, or until `showing` turns false. */
export function showWaiting(showing: Ref<boolean> = ref(true), text?: string): Promise<void> {
  return new Promise((resolve) => {
    openPopup('OvWaitingDialog', { success: false, showing, text }, { done: () => resolve() }, 'closed')
  })
}

export function showToast(message: string): void {
  openPopup('OvToast', { message }, {}, 'closed')
}

// ---- Questions

export function askConfirm(options: DialogOptions): Promise<DialogResult<true>> {
  return openDialog({ ...options, showCancelButton: true })
}

export function askYesNo(options: DialogOptions): Promise<DialogResult<true>> {
  return openDialog({ ...options, showCancelButton: true, isYesNo: true })
}

interface FieldOptions<T> {
  title?: string
  text?: string
  placeholder?: string
  default?: T | null
}

/** The result is null when the field was left untouched. */
export function askText({ title, text, type, placeholder, default: value }: FieldOptions<string> & {
  /** of the input element */
  type?: string
}): Promise<DialogResult<string | null>> {
  return openDialog({ title, text, input: { type, placeholder, default: value } })
}

export function askNumber({ title, text, placeholder, default: value }: FieldOptions<number>): Promise<DialogResult<number>> {
  return openDialog({ title, text, input: { type: 'number', placeholder, default: value } })
}

/** The result is midnight UTC of the chosen day, and an invalid date when none was chosen. */
export async function askDate({ title, text, placeholder, default: value }: FieldOptions<string>): Promise<DialogResult<Date>> {
  const answer = await openDialog<string | null>({ title, text, input: { type: 'date', placeholder, default: value } })
  return answer.canceled ? answer : { canceled: false, result: new Date(answer.result ?? '') }
}

export function askSelect<T>({ title, text, items, groupedItems, default: value }: {
  title?: string
  text?: string
  items?: SelectItem<T>[]
  groupedItems?: SelectGroup<T>[]
  default?: T | null
}): Promise<DialogResult<T>> {
  return openDialog({ title, text, select: { items, groupedItems, default: value } })
}

// ---- Menus

export interface MenuOptions {
  width?: number
  align?: 'center' | 'left'
  viaKeyboard?: boolean
  /** closes the menu from outside */
  signal?: AbortSignal
}

/** Resolves when the menu has closed; its entries do the work. A ref to a list may change while the menu is open. */
export function openPopupMenu(items: MenuItem[] | Ref<MenuItem[]>, anchor?: EventTarget | null, options: MenuOptions = {}): Promise<void> {
  return untilClosed(closed => openPopup('OvPopupMenu', { items, src: elementOf(anchor), ...options }, { closed }))
}

/** Those whose menu's entries are on their way. */
const awaited = new WeakSet<HTMLElement>()

/** Opens a menu whose entries have to be fetched first. Whoever presses again meanwhile gets one menu. */
export async function openFetchedMenu(fetchItems: () => Promise<MenuItem[]>, src: HTMLElement, options?: MenuOptions): Promise<void> {
  // The menu's own code may be on its way, too.
  if (awaited.has(src) || popups.value.some(({ coming, props }) => coming && props.src === src))
    return
  awaited.add(src)
  const items = await fetchItems().finally(() => awaited.delete(src))
  await openPopupMenu(items, src, options)
}

export function openContextMenu(items: MenuItem[] | Ref<MenuItem[]>, event: MouseEvent): Promise<void> {
  // At once: when the menu has been loaded, the browser's own is long there.
  event.preventDefault()
  return untilClosed(closed => openPopup('OvContextMenu', { items, ev: event }, { closed }))
}

// ---- Progress

/** Shows that something is under way and how it ended. Returns the promise that it was given. */
export function runWithWaitingDialog<T>(
  promise: Promise<T>,
  onSuccess?: ((value: T) => void) | null,
  onFailure: (error: unknown) => void = error => showError(error),
  text?: string,
): Promise<T> {
  const showing = ref(true)
  const success = ref(false)
  promise.then((value) => {
    if (onSuccess) {
      showing.value = false
      return onSuccess(value)
    }
    success.value = true
    setTimeout(() => showing.value = false, 1000)
  }).catch((error) => {
    showing.value = false
    onFailure(error)
  })
  openPopup('OvWaitingDialog', { success, showing, text }, {}, 'closed')
  return promise
}

/** `apiRequest` with a waiting dialog and, when it fails, an alert. */
export function apiRequestWithDialog<E extends Endpoint, P extends Params<E>>(endpoint: E, params?: P): Promise<Result<E, P>> {
  return runWithWaitingDialog(apiRequest(endpoint, params))
}

/** Has something deleted once people have said that they want it. Tells whether it's gone; why it isn't has been shown. */
export async function askToDelete<E extends Endpoint>(text: string, endpoint: E, params: Params<E>): Promise<boolean> {
  const { canceled } = await askConfirm({ type: 'warning', text })
  return !canceled && runWithWaitingDialog(requestDeletion(endpoint, params)).then(() => true, () => false)
}
