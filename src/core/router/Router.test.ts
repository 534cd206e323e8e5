/*
 * Checks the router against the client's own route table, so the expected patterns rest on that
 * table's order as well as on the matching. One half resolves paths without navigating; the other
 * navigates and records the events.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { routes } from '@/app/routes'
import { requireSignIn } from '../account/requireSignIn'
import { Router } from './Router'

// Does nothing when called, so navigation carries on to the page that asked for it.
vi.mock('../account/requireSignIn', () => ({ requireSignIn: vi.fn() }))

describe('resolving a path', () => {
  const router = new Router(routes, '/')

  it.each([
    ['/', '/', {}],
    ['/@amy', '/@:acct/:page?', { acct: 'amy' }],
    ['/@amy@example.com/clips', '/@:acct/:page?', { acct: 'amy@example.com', page: 'clips' }],
    ['/@amy/following', '/@:acct/following', { acct: 'amy' }],
    ['/@amy/pages/home', '/@:username/pages/:pageName', { username: 'amy', pageName: 'home' }],
    ['/@amy/a/b', '/:(*)', { '': '@amy/a/b' }],
    ['/golive', '/golive/', {}],
    ['/gallery/new', '/gallery/new', {}],
    ['/my/messaging/group', '/my/messaging/:userAcct', { userAcct: 'group' }],
    ['/my/messaging/group/1', '/my/messaging/group/:groupId', { groupId: '1' }],
    ['/registry/keys/system', '/registry/keys/system/:path(*)?', {}],
    ['/registry/keys/system/a/b%20c', '/registry/keys/system/:path(*)?', { path: 'a/b c' }],
    ['/tags/%E0%A4%A', '/tags/:tag', { tag: '%E0%A4%A' }],
    ['/search?q=a&q=b', '/search', { query: 'b' }],
    ['/search?q=', '/search', {}],
    ['/search?q=100%2525', '/search', { query: '100%' }],
    ['/search?q=100%25', '/search', { query: '100%' }],
    ['/about#x?y', '/about', { initialTab: 'x?y' }],
    ['/settings/nonsense', '/:(*)', { '': 'settings/nonsense' }],
  ])('%s', (path, pattern, props) => {
    const resolved = router.resolve(path)!
    expect([resolved.route.path, Object.fromEntries(resolved.props)]).toEqual([pattern, props])
  })

  // The settings route takes the first segment and its children match the rest; with nothing left,
  // the child "/" fits. Empty segments are dropped, so doubled slashes don't matter.
  it.each([
    ['/settings', '/', {}],
    ['//settings///profile', '/profile', {}],
    ['/settings/theme/install', '/theme/install', {}],
    ['/settings/webhook/edit/7', '/webhook/edit/:webhookId', { webhookId: '7' }],
  ])('%s, with the page beside the menu', (path, pattern, props) => {
    const { route, child } = router.resolve(path)!
    expect([route.path, child!.route.path, Object.fromEntries(child!.props)]).toEqual(['/settings', pattern, props])
  })
})

describe('navigating', () => {
  let router: Router
  let events: string[]

  beforeEach(() => {
    events = []
    router = new Router(routes, '/about')
    for (const name of ['change', 'push', 'replace', 'same'] as const)
      router.on(name, (event?: { key: string }) => events.push(event ? `${name} ${event.key}` : name))
  })

  // "index" can only come from the route's globalCacheKey, since the path would give "/".
  // Replacing a path by itself without a key keeps the current one, k. The last call's false
  // silences "replace" but not "change".
  it('tells of each step, with the key of its history entry', () => {
    router.push('/explore')
    router.push('/')
    router.push('/')
    router.replace('/explore', 'k')
    router.replace('/explore')
    router.replace('/about', 'old', false)
    expect(events).toEqual(['change /explore', 'push /explore', 'change index', 'push index', 'same', 'change k', 'replace k', 'change k', 'replace k', 'change old'])
  })

  // The hook is asked before anything changes, so path, route and events stay untouched.
  it('leaves everything as it is when somebody else takes the navigation over', () => {
    router.navHook = vi.fn(() => true)
    router.push('/explore', 'forcePage')
    expect(router.navHook).toHaveBeenCalledWith('/explore', 'forcePage')
    expect([router.getCurrentPath(), router.currentRoute.value.path, events]).toEqual(['/about', '/about', []])
  })

  it('asks visitors to sign in, and shows the page behind', () => {
    router.push('/my/drive')
    expect(requireSignIn).toHaveBeenCalledWith('/')
    expect(router.currentRoute.value.path).toBe('/my/drive')
  })
})
