/*
 * Brings a Page as it was stored into a form that can be drawn and evaluated. readPageDocument
 * sets the top fields right and sends blocks and variables down two separate recursions, which
 * carry their depth along and stop at `deepest`. Both build new objects, so the given Page stays
 * unchanged.
 */
import type { PageBlock, PageDocument, PageVariable } from '@/core/api/records/page'
import { isRecord } from '@/core/isRecord'
import { asText } from '@/core/text/asText'

// Anybody can write a Page, and the server takes any blocks: a field may be missing, of the wrong kind, or nest without
// end. What has gone through here has fields of the right kind or none. Whatever the client doesn't know stays in it, so
// that saving a Page loses nothing.

/** Blocks within blocks, and expressions within expressions: drawing them takes the browser's stack. */
const deepest = 30

const kinds = {
  text: (value: unknown) => typeof value === 'string',
  number: (value: unknown) => typeof value === 'number',
  flag: (value: unknown) => typeof value === 'boolean',
  texts: (value: unknown) => Array.isArray(value) && value.every(kinds.text),
}

const kindOf = new Map(Object.entries({
  title: kinds.text,
  text: kinds.text,
  name: kinds.text,
  fileId: kinds.text,
  note: kinds.text,
  action: kinds.text,
  content: kinds.text,
  event: kinds.text,
  message: kinds.text,
  var: kinds.text,
  fn: kinds.text,
  canvasId: kinds.text,
  width: kinds.number,
  height: kinds.number,
  inc: kinds.number,
  detailed: kinds.flag,
  primary: kinds.flag,
  attachCanvasImage: kinds.flag,
  values: kinds.texts,
  default: kinds.text,
}))

/**
 * Wins over the text that kindOf asks of `default`: a numberInput keeps 5 and loses '5'.
 */
const kindOfDefault = new Map(Object.entries({ numberInput: kinds.number, switch: kinds.flag }))

export function readPageDocument(page: PageDocument): PageDocument {
  return {
    ...page,
    title: asText(page.title),
    summary: asText(page.summary) || null,
    script: asText(page.script),
    content: readBlocks(page.content),
    variables: readExpressions(page.variables).map(variable => ({ ...variable, name: asText(variable.name) })),
    attachedFiles: Array.isArray(page.attachedFiles) ? page.attachedFiles.filter(isRecord) as unknown as PageDocument['attachedFiles'] : [],
  }
}

/**
 * A list at depth 30 comes out empty, so blocks stand at depths 0 to 29.
 */
function readBlocks(blocks: unknown, depth = 0): PageBlock[] {
  return Array.isArray(blocks) && depth < deepest ? blocks.filter(isRecord).map(block => readBlock(block, depth)) : []
}

function readBlock(block: Record<string, unknown>, depth: number): PageBlock {
  const fits = ([field, value]: [string, unknown]) => {
    const isRight = (field === 'default' && kindOfDefault.get(asText(block.type))) || kindOf.get(field)
    // null passes for any field, and so does whatever stands in a field that kindOf doesn't have.
    return value === null || !isRight || isRight(value)
  }
  // `id`, `type` and `children` come after the copied fields in order to replace them. A block
  // that had no children gets no such field.
  return {
    ...Object.fromEntries(Object.entries(block).filter(fits)),
    id: asText(block.id),
    type: asText(block.type),
    ...('children' in block && { children: readBlocks(block.children, depth + 1) }),
  } as unknown as PageBlock
}

/**
 * Unlike in blocks, entries that are no objects aren't dropped but become empty expressions:
 * arguments are matched with slots by their position, and a gap would shift the rest.
 */
function readExpressions(expressions: unknown, depth = 0): PageVariable[] {
  return Array.isArray(expressions) && depth < deepest ? expressions.map(expression => readExpression(expression, depth)) : []
}

function readExpression(expression: unknown, depth: number): PageVariable {
  // readFunction comes here without passing readExpressions, so functions within functions need
  // the depth checked here too.
  if (!isRecord(expression) || depth >= deepest)
    return { id: '', type: null }
  const { type, value, args } = expression
  return {
    ...expression,
    id: asText(expression.id),
    type: asText(type) || null,
    ...(type === 'fn' && { value: readFunction(value, depth + 1) }),
    ...(args != null && { args: readExpressions(args, depth + 1) }),
  }
}

function readFunction(value: unknown, depth: number): PageVariable['value'] {
  const { slots, expression } = isRecord(value) ? value : {}
  return {
    slots: Array.isArray(slots) ? slots.filter(isRecord).map(({ name }) => ({ name: asText(name), type: null })) : [],
    expression: readExpression(expression, depth),
  }
}
