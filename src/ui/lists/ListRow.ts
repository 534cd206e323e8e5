import type { PropType, VNode } from 'vue'
import { defineComponent } from 'vue'

/** Draws one item of a list by itself, so that a change of one redraws no other. Its first node is the row. */
export default defineComponent({
  name: 'ListRow',
  props: {
    item: { type: Object as PropType<object>, required: true },
    draw: { type: Function as PropType<(scope: { item: never }) => VNode[]>, required: true },
  },
  render() {
    return this.draw({ item: this.item as never })[0]
  },
})
