import DOMPurify from 'dompurify'
import { safeHref } from './links'

const allowedTags = [
  ...['a', 'abbr', 'b', 'blockquote', 'br', 'center', 'code', 'dd', 'del', 'div', 'dl', 'dt', 'em', 'hr', 'i', 'img', 'ins'],
  ...['h1', 'h2', 'h3', 'h4', 'h5', 'h6', 'kbd', 'li', 'mark', 'ol', 'p', 'pre', 's', 'small', 'span', 'strong', 'sub', 'sup', 'u', 'ul'],
]

/**
 * Formatted text from the instance's staff, fit to be put into the page: text formatting, lists, links and pictures
 * stay; scripts, styles, forms and frames go. Import it on demand: the cleaner is big.
 */
export function cleanHtml(html: string): string {
  const root = DOMPurify.sanitize(html, {
    ALLOWED_TAGS: allowedTags,
    ALLOWED_ATTR: ['href', 'src', 'alt', 'title'],
    ALLOW_DATA_ATTR: false,
    ALLOW_ARIA_ATTR: false,
    RETURN_DOM: true,
  }) as HTMLElement
  for (const link of root.querySelectorAll('a')) {
    const href = safeHref(link.getAttribute('href'))
    if (href)
      Object.assign(link, { href, target: '_blank', rel: 'noopener nofollow' })
    else
      link.removeAttribute('href')
  }
  return root.innerHTML
}
