// The first screen of somebody who is signed in. The host page loads it along with the client, as one piece.
export { default as UniversalLayout } from './shells/universal/UniversalLayout.vue'
export { default as TimelinePage } from './timeline/pages/TimelinePage.vue'
