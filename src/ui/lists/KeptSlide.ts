import type { InjectionKey, SlotsType } from 'vue'
import { defineComponent, h } from 'vue'

/** For what stands on a slide: whether it comes back because people have gone to its tab, and not to its page. */
export const isSwitchingSlides: InjectionKey<() => boolean> = Symbol('isSwitchingSlides')

/** Tells its content which slide it is, and not which one is shown: out of sight, too, it draws itself anew when something changes. */
export default defineComponent({
  name: 'KeptSlide',
  props: { slide: { type: String, required: true } },
  slots: Object as SlotsType<{ default: { slide: string } }>,
  setup: (props, { slots }) => () => h('div', { 'data-slide': props.slide }, slots.default({ slide: props.slide })),
})
