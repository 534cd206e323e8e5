import { describe, expect, it } from 'vitest'
import english from './en-US'

interface Texts { [key: string]: string | Texts }

const catalogues = import.meta.glob<Texts>(['./*-*.ts', './??.ts', './???.ts'], { import: 'default', eager: true })
function textsOf(texts: Texts, path = ''): [string, string][] {
  return Object.entries(texts).flatMap(([key, value]) =>
    typeof value === 'object' ? textsOf(value, `${path}${key}.`) : [[path + key, value] as [string, string]])
}
const placeholdersOf = (text: string) => text.match(/\{\w+\}/g) ?? []
const master = new Map(textsOf(english))

describe.each(Object.entries(catalogues))('%s', (_, catalogue) => {
  const texts = textsOf(catalogue)

  it('has only texts, none of them empty', () => {
    expect(texts.filter(([, text]) => typeof text !== 'string' || !text.trim())).toEqual([])
  })

  it('names each placeholder once, and no other than the English text does', () => {
    const wrong = texts.filter(([key, text]) => {
      const names = placeholdersOf(text)
      return new Set(names).size < names.length
        || /[{}]/.test(text.replace(/\{\w+\}/g, ''))
        || (master.has(key) && names.some(name => !master.get(key)!.includes(name)))
    })
    expect(wrong).toEqual([])
  })
})
