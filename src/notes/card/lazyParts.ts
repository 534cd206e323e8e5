import { defineAsyncComponent, h } from 'vue'

// What most notes don't have comes with the first that does.
export const LazySocialProof = defineAsyncComponent({
  loader: () => import('../signals/SocialProofIndicator.vue'),
  // As high as the badge: the note below it doesn't jump.
  loadingComponent: () => h('span', { style: 'display: inline-flex; padding: 2px 0; font-size: 0.75em' }, '\u00A0'),
  delay: 0,
  suspensible: false,
})
export const LazyDiversityFeedback = defineAsyncComponent(() => import('../signals/DiversityFeedback.vue'))
