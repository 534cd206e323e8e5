import { defineAsyncComponent } from 'vue'

// What most notes don't have comes with the first that does.
export const LazyUrlPreview = defineAsyncComponent(() => import('../links/OvUrlPreview.vue'))
export const LazySocialProof = defineAsyncComponent(() => import('../signals/SocialProofIndicator.vue'))
export const LazyDiversityFeedback = defineAsyncComponent(() => import('../signals/DiversityFeedback.vue'))
