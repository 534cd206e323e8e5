import { computed, watch } from 'vue'
import { mainRouter } from '@/core/router/mainRouter'

/** What a layout leaves to the chats. */
export function useChatRoom() {
  const { currentRoute } = mainRouter

  /** In a conversation the text field takes the place of the phone's bottom bar. */
  const hideBottomNav = computed(() => currentRoute.value.name === 'messageUI')

  const isChatPage = computed(() => currentRoute.value.path.includes('/messaging'))

  watch(isChatPage, (isChat) => {
    console.info('Messaging mode changed:', isChat)
    console.info('Should hide bottom nav:', hideBottomNav.value)
  })

  return { hideBottomNav, isChatPage }
}
