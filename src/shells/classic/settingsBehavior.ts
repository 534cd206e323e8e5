import { computed } from 'vue'
import { windowWidth } from '@/core/input/windowSize'

/** Where there is room, settings and control panel leave the page where it is. */
export const settingsBehavior = computed(() => windowWidth.value > 1400 ? 'modalWindow' : undefined)
