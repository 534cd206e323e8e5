// The first screen in this layout. The host page loads it along with the client, as one piece.
export { default as Layout } from './ClassicLayout.vue'
export { default as HomePage } from '@/timeline/pages/TimelinePage.vue'
