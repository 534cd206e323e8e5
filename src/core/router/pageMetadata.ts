import type { ComponentInternalInstance, ComputedRef, InjectionKey, Ref } from 'vue'
import type { TextEmoji, UserLite } from '../api/records/user'
import { computed, getCurrentInstance, inject, isRef, onActivated, onDeactivated, onMounted, provide, readonly, ref, shallowRef } from 'vue'

/** What a page tells the layout or window that shows it. */
export interface PageMetadata {
  title?: string
  /** The custom emoji of a title that has somebody's name in it. */
  emojis?: readonly TextEmoji[]
  /** Icon class names, shown before the title. */
  icon?: string
  subtitle?: string
  /** Whose avatar stands in place of the icon. */
  avatar?: UserLite
  /** Whose name stands in place of the title. */
  userName?: UserLite
  /** Background of the area behind the page. */
  bg?: string
  action?: { icon: string, handler: (event: MouseEvent) => void }
  path?: string
  share?: { title?: string, text?: string }
}

export type PageMetadataRef = Readonly<Ref<PageMetadata | null | undefined>>

const receiverKey: InjectionKey<(metadata: PageMetadataRef) => void> = Symbol('setPageMetadata')
const providerKey: InjectionKey<PageMetadataRef> = Symbol('pageMetadataProvider')
const shownKey: InjectionKey<Readonly<Ref<boolean>>> = Symbol('isPageShown')
/** by the page, or the frame around it */
const declared = new WeakMap<ComponentInternalInstance, PageMetadataRef>()

/** For the frame around a page in the page cache, while it is set up. */
export function providePageShown(): void {
  const isShown = ref(usePageShown().value)
  provide(shownKey, readonly(isShown))
  onActivated(() => isShown.value = true)
  onDeactivated(() => isShown.value = false)
}

const shown = readonly(ref(true))

/** Whether the page around the calling component is shown, or lies in the page cache. */
export function usePageShown(): Readonly<Ref<boolean>> {
  return inject(shownKey, shown)
}

/** For the frame around a page: what `getPageMetadata` gives within the page, unless it declares more. */
export function providePageMetadata(metadata: PageMetadata | PageMetadataRef): PageMetadataRef {
  const reference = isRef(metadata) ? metadata : shallowRef(metadata)
  provide(providerKey, reference)
  declared.set(getCurrentInstance()!, reference)
  return reference
}

/** For a page, while it is set up. A ref lets the title follow what the page loads. */
export function declarePageMetadata(metadata: PageMetadata | PageMetadataRef): void {
  const reference = providePageMetadata(metadata)
  const receive = inject(receiverKey, null)
  if (!receive)
    return
  // The code of a page may arrive when the reader has long gone on to another one.
  const isShown = usePageShown()
  const announce = () => {
    if (isShown.value)
      receive(reference)
  }
  announce()
  onMounted(announce)
  // A page that comes back from the cache takes the title over again.
  onActivated(() => receive(reference))
}

/** For whoever shows pages, while it is set up. Keep the reference: the page changes what it holds. */
export function setPageMetadataReceiver(receive: (metadata: PageMetadataRef) => void): void {
  provide(receiverKey, receive)
}

/** For whoever shows pages, while it is set up: what the shown page says about itself, also when it changes that later. */
export function useShownPageMetadata(): ComputedRef<PageMetadata | null | undefined> {
  // In a record, so that a page that returns from the cache with the reference of before counts as news.
  const received = shallowRef<{ reference: PageMetadataRef }>()
  setPageMetadataReceiver(reference => received.value = { reference })
  return computed(() => received.value?.reference.value)
}

/** The metadata of the page around the calling component. */
export function getPageMetadata(): PageMetadataRef | null {
  return inject(providerKey, null)
}

/** The title of the page around a component, at any time. */
export function titleAround(component: ComponentInternalInstance | null): string | undefined {
  return component ? declared.get(component)?.value?.title ?? titleAround(component.parent) : undefined
}
