import { computed, watch } from 'vue'
import { mainRouter } from '@/core/router/mainRouter'

const { currentRoute } = mainRouter

/** In a conversation the text field takes the place of the phone's bottom bar. */
export const hideBottomNav = computed(() => currentRoute.value.name === 'messageUI')

export const isChatPage = computed(() => currentRoute.value.path.includes('/messaging'))

watch(isChatPage, (isChat) => {
  console.info('Messaging mode changed:', isChat)
  console.info('Should hide bottom nav:', hideBottomNav.value)
})
