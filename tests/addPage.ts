/*
 * Creates Pages through the server's own API, filling in whatever settings the caller leaves out.
 */
import type { Instance } from '../instance'
import type { PageDocument, PageSettings } from '@/core/api/records/page'

type Draft = Omit<Partial<PageSettings>, 'content'> & { content?: object[] }

/** Makes somebody's Page at `/@amy/pages/page`, of which a test says only what it's about. */
export function addPage(instance: Instance, { content = [], ...settings }: Draft = {}, author = 'amy'): Promise<PageDocument> {
  // Settings follow the defaults, so a test's values win. Content comes last and is cast, since
  // tests pass plain objects.
  return instance.act(author, 'pages/create', {
    title: 'A Page',
    name: 'page',
    summary: null,
    font: 'sans-serif',
    script: '',
    hideTitleWhenPinned: false,
    alignCenter: false,
    isPublic: true,
    variables: [],
    eyeCatchingImageId: null,
    ...settings,
    content: content as PageSettings['content'],
  }) as Promise<PageDocument>
}
