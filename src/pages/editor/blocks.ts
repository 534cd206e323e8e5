/*
 * Describes the kinds of blocks a Page can be built from: their icons and titles, the fields they
 * start with, the groups they are offered in and the form that edits them. Adding a block runs
 * from the grouped choice through a fresh block with its own id, which is then remembered as the
 * newest. For editing, fieldsOf gives the form's layout and valuesOf the object it reads and
 * writes; both must use the same field names.
 */
import type { PageBlock, PageBlockFields, PageBlockType } from '@/core/api/records/page'
import type { SelectGroup } from '@/core/popups/dialogs'
import type { FormSchema } from '@/ui/form/formSchema'
import { v4 as uuid } from 'uuid'
import { askSelect } from '@/core/popups/dialogs'
import { i18n } from '@/locales/i18n'

const texts = i18n.ts._pages
const labels = texts.blocks

/**
 * The Record type demands an icon for each block type. The keys also serve blockTitle as the list
 * of known types.
 */
export const blockIcons: Record<PageBlockType, string> = {
  section: 'ph-text-h-bold',
  text: 'ph-text-align-left-bold',
  textarea: 'ph-text-align-left-bold',
  image: 'ph-image-square-bold',
  note: 'ph-note-bold',
  canvas: 'ph-paint-brush-bold',
  button: 'ph-cursor-bold',
  radioButton: 'ph-radio-button-bold',
  textInput: 'ph-textbox-bold',
  textareaInput: 'ph-textbox-bold',
  numberInput: 'ph-hash-bold',
  switch: 'ph-toggle-left-bold',
  counter: 'ph-plus-bold',
  if: 'ph-question-bold',
  post: 'ph-paper-plane-tilt-bold',
}

/** What the author knows a block by. */
export function blockTitle(block: PageBlock): string {
  // A section goes by its title; with an empty or null one it gets the label of its type, like
  // other blocks. A type that isn't among the icons is shown as it stands, and hasOwn keeps
  // inherited names such as 'toString' from passing as known.
  return (block.type === 'section' && block.title) || (Object.hasOwn(blockIcons, block.type) ? labels[block.type] : block.type)
}

/** What a new block holds. */
const initialFields: { [T in PageBlockType]: Partial<Record<keyof PageBlockFields[T], unknown>> } = {
  section: { title: null, children: [] },
  text: { text: '' },
  textarea: { text: '' },
  image: { fileId: null },
  button: { text: '', action: 'dialog', content: null, event: null, message: null, primary: false, var: null, fn: null },
  textInput: { name: '' },
  textareaInput: { name: '' },
  numberInput: { name: '' },
  switch: { name: '' },
  counter: { name: '' },
  radioButton: { name: '', title: '', values: [] },
  if: { children: [], var: null },
  post: { text: '', attachCanvasImage: false, canvasId: '' },
  canvas: { name: '', width: 300, height: 200 },
  note: { note: null, detailed: false },
}

export function newBlock(type: PageBlockType): PageBlock {
  // The clone gives each block its own arrays; without it, children added to one section would
  // turn up in every later one. The cast hides missing fields from the compiler, so initialFields
  // has to be kept complete by hand.
  return { ...structuredClone(initialFields[type]), id: uuid(), type } as unknown as PageBlock
}

/**
 * The order here is the order people see. The compiler doesn't ask for every type, so a new one
 * that isn't listed can't be chosen.
 */
const groups: [label: string, types: PageBlockType[]][] = [
  [texts.contentBlocks, ['section', 'text', 'image', 'textarea', 'note', 'canvas']],
  [texts.inputBlocks, ['button', 'radioButton', 'textInput', 'textareaInput', 'numberInput', 'switch', 'counter']],
  [texts.specialBlocks, ['if', 'post']],
]

/** The kinds of blocks, for people to choose from. */
export function getPageBlockList(): SelectGroup<PageBlockType>[] {
  return groups.map(([label, types]) => ({ label, items: types.map(type => ({ value: type, text: labels[type] })) }))
}

/**
 * Shared by all that use this module and set only by askForBlock: blocks made by newBlock alone
 * never count as newest. It isn't reactive, so a change to it redraws nothing.
 */
let newestId: string | undefined

/** Asks what to add; nothing when somebody thinks better of it. */
export async function askForBlock(): Promise<PageBlock[]> {
  const { canceled, result } = await askSelect({ title: texts.chooseBlock, groupedItems: getPageBlockList() })
  // An empty list lets the caller insert the result as it is, whether or not something was chosen.
  if (canceled)
    return []
  const block = newBlock(result)
  newestId = block.id
  return [block]
}

/** Whether it was added last: people write its text next. */
export const isNewest = ({ id }: PageBlock): boolean => id === newestId

const variableIcon = 'ph-magic-wand-bold'

function inputFields(label: { name: string, text: string }): FormSchema {
  return {
    name: { type: 'string', label: label.name, icon: variableIcon },
    text: { type: 'string', label: label.text },
  }
}

/** What can be said of a block in a form; the rest has controls of its own. */
export function fieldsOf(block: PageBlock): FormSchema {
  switch (block.type) {
    case 'button': {
      const { _action: action, ...label } = labels._button
      // Gives a function rather than an answer, so that the action is read anew whenever the form
      // asks. With 'pushEvent' chosen, event and message are shown while content and fn are
      // hidden.
      const when = (chosen: string) => () => block.action === chosen
      return {
        text: { type: 'string', label: label.text },
        primary: { type: 'boolean', label: label.colored },
        action: { type: 'enum', label: label.action, enum: (['dialog', 'resetRandom', 'pushEvent', 'callLumiScript'] as const).map(value => ({ value, label: action[value] })) },
        content: { type: 'string', label: action._dialog.content, shown: when('dialog') },
        event: { type: 'string', label: action._pushEvent.event, shown: when('pushEvent') },
        message: { type: 'string', label: action._pushEvent.message, shown: when('pushEvent') },
        fn: { type: 'string', label: action._callLumiScript.functionName, shown: when('callLumiScript') },
      }
    }
    case 'textInput':
      return { ...inputFields(labels._textInput), default: { type: 'string', label: labels._textInput.default } }
    case 'textareaInput':
      return { ...inputFields(labels._textareaInput), default: { type: 'string', multiline: true, label: labels._textareaInput.default } }
    case 'numberInput':
      return { ...inputFields(labels._numberInput), default: { type: 'number', label: labels._numberInput.default } }
    case 'switch':
      return { ...inputFields(labels._switch), default: { type: 'boolean', label: labels._switch.default } }
    case 'counter':
      return { ...inputFields(labels._counter), inc: { type: 'number', label: labels._counter.inc } }
    case 'radioButton':
      // A block has no field called choices: valuesOf makes it out of values, so this form works
      // only with what that returns.
      return {
        name: { type: 'string', label: labels._radioButton.name, icon: variableIcon },
        title: { type: 'string', label: labels._radioButton.title },
        choices: { type: 'string', multiline: true, label: labels._radioButton.values },
        default: { type: 'string', label: labels._radioButton.default },
      }
    case 'post':
      return {
        text: { type: 'string', multiline: true, label: labels._post.text },
        attachCanvasImage: { type: 'boolean', label: labels._post.attachCanvasImage },
        canvasId: { type: 'string', label: labels._post.canvasId, shown: () => !!block.attachCanvasImage },
      }
    case 'canvas':
      return {
        name: { type: 'string', label: labels._canvas.id, icon: variableIcon },
        width: { type: 'number', label: labels._canvas.width, unit: 'px' },
        height: { type: 'number', label: labels._canvas.height, unit: 'px' },
      }
    // Sections, plain texts, images, notes and conditions end up here, as does any unknown type:
    // their form is empty.
    default:
      return {}
  }
}

/** The block as its form sees it: choices stand one to a line. */
export function valuesOf(block: PageBlock): Record<string, any> {
  // Other blocks are their own form values, so what the form writes lands directly in the block.
  if (block.type !== 'radioButton')
    return block
  // Nothing is copied here either: writes pass through to the block. Only reading and writing
  // choices is translated, so listing the keys still shows values and not choices.
  return new Proxy(block, {
    get: (block, name) => name === 'choices' ? block.values?.join('\n') ?? '' : Reflect.get(block, name),
    // Lines are neither trimmed nor dropped: 'a' and a line break become ['a', ''], which reads
    // back as the same text, so a new line survives while somebody is typing. Reflect.set also
    // returns the boolean that a set trap has to give.
    set: (block, name, value) => name === 'choices' ? Reflect.set(block, 'values', value.split('\n')) : Reflect.set(block, name, value),
  })
}
