import type { PropType, VNode } from 'vue'
import { cloneVNode, defineComponent, h } from 'vue'
import { rowKey } from './groupRows'

interface Item { id?: string }

/** What a list is given to draw. */
export interface RowSlots<T extends Item> {
  /** the first node is the item's row */
  default: (scope: { item: T }) => VNode[]
  /** stands between an item and the next */
  between?: (scope: { item: T, next: T }) => VNode[]
}

/** Draws a few items of a list by themselves, so that a change of one leaves all others alone. */
export default defineComponent({
  name: 'RowGroup',
  props: {
    items: { type: Array as PropType<readonly Item[]>, required: true },
    /** the item below this group */
    next: Object as PropType<Item>,
    // Always the same object, while each drawing of the parent makes new functions.
    slots: { type: Object as PropType<RowSlots<never>>, required: true },
    rowMounted: { type: Function as PropType<(row: VNode) => void>, required: true },
  },
  render() {
    const rows = this.items.flatMap((item, index) => {
      const [row] = this.slots.default({ item: item as never })
      const next = this.items[index + 1] ?? this.next
      return [
        cloneVNode(row!, { 'key': rowKey(item), 'class': 'row', 'data-row': rowKey(item), 'onVnodeMounted': this.rowMounted }),
        ...next && this.slots.between ? this.slots.between({ item: item as never, next: next as never }) : [],
      ]
    })
    // To readers and to the keyboard all rows of the list are neighbours.
    return h('div', { role: 'presentation', style: { '--rows': this.items.length } }, rows)
  },
})
