import type { Ref } from 'vue'
import type { RouteDefinition } from '@/core/router/Router'
import { computed, inject, nextTick, onActivated, onMounted, ref, watch } from 'vue'
import { announce } from '@/core/announce'
import { useResize } from '@/core/input/useResize'
import { useRouter } from '@/core/router/useRouter'
import { pageRouteKey } from '../surroundings'

type ElementRef = Readonly<Ref<HTMLElement | null>>

/** Reading goes on there, unless the focus is back at an earlier place in the section. Its code may still be on its way. */
async function focusHeading(section: Element): Promise<void> {
  await nextTick()
  const origin = document.activeElement
  const observer = new MutationObserver(tryIt)
  function tryIt() {
    const heading = section.querySelector<HTMLElement>('h1, h2')
    if (heading && document.activeElement === origin && !section.contains(origin)) {
      heading.tabIndex = -1
      heading.focus({ preventScroll: true })
    }
    if (heading || document.activeElement !== origin)
      observer.disconnect()
  }
  observer.observe(section, { childList: true, subtree: true })
  tryIt()
}

/**
 * For a page that is a menu of sections, each of them a page within it. Where there is room, the section that is open
 * stands beside the menu, otherwise in its place.
 */
export function useSectionFrame({ root, menu, firstSection }: {
  root: ElementRef
  /** scrolls by itself */
  menu: ElementRef
  /** the address of the section that opens beside the menu */
  firstSection: () => string | undefined
}) {
  const router = useRouter()
  const ownRoute = inject(pageRouteKey)
  const narrow = ref(false)
  // While the page waits in the cache, it keeps what it shows.
  const shown = computed<RouteDefinition | undefined>((before) => {
    const { route, child } = router.currentRef.value
    return route === ownRoute ? child?.route : before
  })
  /** the route name of the section that is open */
  const section = computed(() => shown.value?.name)
  const title = computed(() => shown.value?.metadata?.().title)

  useResize(root, (width) => {
    // In the cache the page has no width.
    if (width > 0)
      narrow.value = width < 600
  })

  /** Beside the menu an empty half would look broken. */
  function openFirstSection() {
    const first = firstSection()
    if (root.value!.offsetWidth >= 600 && !section.value && first)
      router.replace(first)
  }

  // What leaves the document forgets how far it was scrolled.
  let menuTop = 0
  watch(menu, element => element?.addEventListener('scroll', () => menuTop = element.scrollTop, { passive: true }), { flush: 'post' })

  onMounted(() => {
    openFirstSection()
    // Whoever comes by a link to a section far down sees it marked.
    const marked = menu.value!.querySelector('[aria-current]')
    if (marked)
      menu.value!.scrollTop = marked.getBoundingClientRect().bottom - menu.value!.getBoundingClientRect().top - menu.value!.clientHeight + 100
  })
  onActivated(() => {
    menu.value?.scrollTo({ top: menuTop })
    openFirstSection()
  })
  watch(section, openFirstSection, { flush: 'post' })

  // The first one beside the menu opens by itself.
  watch(section, (name, before) => {
    if (name && title.value && (before || narrow.value)) {
      announce(title.value)
      focusHeading(menu.value!.nextElementSibling!)
    }
  }, { flush: 'post' })

  return { narrow, section, title, openFirstSection }
}
