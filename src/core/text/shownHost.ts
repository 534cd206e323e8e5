import { reactive } from 'vue'

const decoded = reactive(new Map<string, string>())
const asked = new Set<string>()

/** A host as people write it. Few have other letters than ASCII: what reads their code is loaded for them only. */
export function shownHost(host: string): string {
  if (!/(?:^|\.)xn--/i.test(host))
    return host
  if (!asked.has(host)) {
    asked.add(host)
    import('punycode/')
      .then(({ toUnicode }) => decoded.set(host, toUnicode(host)))
      .catch(() => asked.delete(host))
  }
  return decoded.get(host) ?? host
}
