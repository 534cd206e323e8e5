import type { SlotsType } from 'vue'
import { defineComponent, h } from 'vue'

/** Tells its content which slide it is, and not which one is shown: out of sight, too, it draws itself anew when something changes. */
export default defineComponent({
  name: 'KeptSlide',
  props: { slide: { type: String, required: true } },
  slots: Object as SlotsType<{ default: { slide: string } }>,
  setup: (props, { slots }) => () => h('div', { 'data-slide': props.slide }, slots.default({ slide: props.slide })),
})
