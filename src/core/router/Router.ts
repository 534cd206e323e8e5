import type { Component, ShallowRef } from 'vue'
import type { PageMetadata } from './pageMetadata'
import { EventEmitter } from 'eventemitter3'
import { computed, shallowRef } from 'vue'
import { requireSignIn } from '../account/requireSignIn'
import { safeDecodeURIComponent } from '../text/links'

export interface RouteDefinition {
  /** Segments separated by "/": literal ones, or `:name`, `prefix:name`, `:name(*)` (the rest of the path); a last "?" makes it optional. */
  path: string
  name?: string
  component: Component
  loginRequired?: boolean
  /** Query parameter to property of the page. */
  query?: Record<string, string>
  /** The property that receives the whole query, as it stands. */
  search?: string
  /** The property that receives the fragment. */
  hash?: string
  /** The history key of every visit, in place of the path. */
  globalCacheKey?: string
  /** title and icon, for a page that doesn't declare them itself */
  metadata?: () => PageMetadata
  children?: RouteDefinition[]
}

interface RouteParameter {
  name: string
  startsWith?: string
  wildcard: boolean
  optional: boolean
}

export interface ResolvedRoute {
  route: RouteDefinition
  props: Map<string, string>
  child?: ResolvedRoute
}

/** "forcePage": show the path as a full page, also where the layout would open a window. */
export type NavigationFlag = 'forcePage'

interface RouterEvents {
  change: (event: { beforePath: string, path: string, resolved: ResolvedRoute, key: string }) => void
  push: (event: { beforePath: string, path: string, route: RouteDefinition, props: Map<string, string>, key: string }) => void
  replace: (event: { path: string, key: string }) => void
  same: () => void
}

export function parseRoutePath(pattern: string): (string | RouteParameter)[] {
  return pattern.slice(1).split('/').filter(Boolean).map((segment) => {
    const colon = segment.indexOf(':')
    if (colon < 0)
      return segment
    const specification = segment.slice(colon + 1)
    return {
      name: specification.replace('(*)', '').replace('?', ''),
      startsWith: segment.slice(0, colon) || undefined,
      wildcard: specification.includes('(*)'),
      optional: specification.endsWith('?'),
    }
  })
}

const parsedPatterns = new WeakMap<RouteDefinition, (string | RouteParameter)[]>()

function patternOf(route: RouteDefinition): (string | RouteParameter)[] {
  let pattern = parsedPatterns.get(route)
  if (!pattern)
    parsedPatterns.set(route, pattern = parseRoutePath(route.path))
  return pattern
}

/** What a path says besides its segments. */
interface Extras {
  query?: string
  hash?: string
}

/** Takes the route's own segments off `rest` and gives what its parameters say; null when they don't fit. */
function takeSegments(route: RouteDefinition, rest: string[]): Map<string, string> | null {
  const props = new Map<string, string>()
  for (const part of patternOf(route)) {
    if (typeof part === 'string') {
      if (rest.shift() !== part)
        return null
      continue
    }
    if (!rest.length && !part.optional)
      return null
    if (part.wildcard) {
      if (rest.length)
        props.set(part.name, safeDecodeURIComponent(rest.splice(0).join('/')))
      return props
    }
    const prefix = part.startsWith ?? ''
    if (prefix && !rest[0]?.startsWith(prefix))
      return null
    const segment = rest.shift()
    if (segment !== undefined)
      props.set(part.name, safeDecodeURIComponent(segment.slice(prefix.length)))
  }
  return props
}

function addExtras(route: RouteDefinition, props: Map<string, string>, { query, hash }: Extras): void {
  if (route.hash && hash)
    props.set(route.hash, safeDecodeURIComponent(hash))
  if (route.search && query)
    props.set(route.search, query)
  if (!route.query || !query)
    return
  // The last of repeated names counts.
  const values = new Map(new URLSearchParams(query))
  for (const [name, property] of Object.entries(route.query)) {
    const value = values.get(name)
    if (value)
      props.set(property, safeDecodeURIComponent(value))
  }
}

function match(routes: RouteDefinition[], segments: string[], extras: Extras): ResolvedRoute | null {
  for (const route of routes) {
    const rest = [...segments]
    const props = takeSegments(route, rest)
    if (!props)
      continue
    if (route.children) {
      const child = match(route.children, rest, extras)
      if (child)
        return { route, props, child }
    }
    else if (!rest.length) {
      addExtras(route, props, extras)
      return { route, props }
    }
  }
  return null
}

function cut(text: string, mark: string): [before: string, after?: string] {
  const at = text.indexOf(mark)
  return at < 0 ? [text] : [text.slice(0, at), text.slice(at + 1)]
}

/** Turns paths into pages and tells its listeners of every navigation. It knows nothing of the browser's address or history. */
export class Router extends EventEmitter<RouterEvents> {
  readonly routes: RouteDefinition[]
  readonly currentRef = shallowRef() as ShallowRef<ResolvedRoute>
  readonly currentRoute = computed(() => this.currentRef.value.route)
  /** May take a navigation over; answers whether it did. */
  navHook: ((path: string, flag?: NavigationFlag) => boolean) | null = null

  private currentPath: string
  private currentKey = Date.now().toString()

  constructor(routes: RouteDefinition[], path: string) {
    super()
    this.routes = routes
    this.currentPath = path
    this.navigate(path, null, false)
  }

  get current(): ResolvedRoute {
    return this.currentRef.value
  }

  resolve(path: string): ResolvedRoute | null {
    const [beforeHash, hash] = cut(path, '#')
    const [beforeQuery, query] = cut(beforeHash, '?')
    return match(this.routes, beforeQuery.split('/').filter(Boolean), { query, hash })
  }

  navigate(path: string, key?: string | null, emitChange = true): ResolvedRoute {
    const beforePath = this.currentPath
    this.currentPath = path
    const resolved = this.resolve(path)
    if (!resolved)
      throw new Error(`no route found for: ${path}`)
    const { route } = resolved
    if (route.loginRequired)
      requireSignIn('/')

    this.currentRef.value = resolved
    this.currentKey = route.globalCacheKey ?? key ?? (path === beforePath ? this.currentKey : path)
    if (emitChange)
      this.emit('change', { beforePath, path, resolved, key: this.currentKey })
    return resolved
  }

  push(path: string, flag?: NavigationFlag): void {
    const beforePath = this.currentPath
    if (path === beforePath) {
      this.emit('same')
      return
    }
    if (this.navHook?.(path, flag))
      return
    const { route, props } = this.navigate(path)
    this.emit('push', { beforePath, path, route, props, key: this.currentKey })
  }

  replace(path: string, key?: string | null, emitEvent = true): void {
    this.navigate(path, key)
    if (emitEvent)
      this.emit('replace', { path, key: this.currentKey })
  }

  getCurrentPath(): string {
    return this.currentPath
  }

  getCurrentKey(): string {
    return this.currentKey
  }
}
