import type { PageBlock } from '@/core/api/records/page'

/** A variable that readers change by using its block. */
export interface PageInputVar {
  name: string
  type: 'string' | 'number' | 'boolean'
  value: unknown
}

/** One for each input block, in the order in which they stand. */
export function collectPageVars(blocks: readonly PageBlock[]): PageInputVar[] {
  return blocks.flatMap((block): PageInputVar[] => {
    const name = 'name' in block ? block.name ?? '' : ''
    switch (block.type) {
      case 'textInput':
      case 'textareaInput':
      case 'radioButton':
        return [{ name, type: 'string', value: block.default ?? '' }]
      case 'numberInput':
        return [{ name, type: 'number', value: block.default || 0 }]
      case 'counter':
        return [{ name, type: 'number', value: 0 }]
      case 'switch':
        return [{ name, type: 'boolean', value: block.default ?? false }]
      default:
        return 'children' in block ? collectPageVars(block.children ?? []) : []
    }
  })
}
