import type { InjectionKey, Ref } from 'vue'
import type { RouteDefinition } from '@/core/router/Router'

// What layouts, windows and pages tell whatever stands in them.

/** The title of the page stands above it already. */
export const shouldOmitHeaderTitleKey: InjectionKey<boolean> = Symbol('shouldOmitHeaderTitle')

/** There is little room for headers. */
export const shouldHeaderThinKey: InjectionKey<boolean> = Symbol('shouldHeaderThin')

/** There is none for margins. */
export const shouldSpacerMinKey: InjectionKey<boolean> = Symbol('shouldSpacerMin')

/** How far from the top of the view a sticky header comes to rest, in px. */
export const stickyTopKey: InjectionKey<Readonly<Ref<number>>> = Symbol('CURRENT_STICKY_TOP')

/** Fingers that move sideways mean what is around. */
export const takesSwipesKey: InjectionKey<boolean> = Symbol('takesSwipes')

/** The element for the titles of sections, where the page has a second title of its own. */
export const sectionHeadingKey: InjectionKey<string> = Symbol('sectionHeading')

export const isInModalKey: InjectionKey<boolean> = Symbol('modal')

/** Where the header of each page leads back to. */
export const parentPageKey: InjectionKey<Readonly<Ref<string | undefined>>> = Symbol('parentPage')

export const pageRouteKey: InjectionKey<RouteDefinition> = Symbol('pageRoute')

/** The same for each showing of a page with the same properties, also after a reload. */
export const pageIdentityKey: InjectionKey<string> = Symbol('pageIdentity')

/** Loads the page's code again. */
export const retryPageKey: InjectionKey<() => void> = Symbol('retryPage')

/** How many pages stand around one another, such as a section in the settings. */
export const routeDepthKey: InjectionKey<number> = Symbol('routeDepth')
