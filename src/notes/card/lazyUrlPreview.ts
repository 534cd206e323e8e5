import { defineAsyncComponent } from 'vue'

/** Most notes have no links: what draws previews comes with the first that has one. */
export const LazyUrlPreview = defineAsyncComponent(() => import('../links/OvUrlPreview.vue'))
