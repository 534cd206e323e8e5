import { defineAsyncComponent } from 'vue'

/** Its player is large, and hardly any link leads to a live stream. */
export const LazyLiveStreamPlayer = defineAsyncComponent(() => import('./LiveStreamPlayer.vue'))
