/*
 * Answers requests for popular and matching GIFs from a fixed list of titles, building the entries
 * anew each time with addresses on this instance. Searching looks for the query anywhere in the
 * title, whatever its case.
 */
import type { Answers } from '../endpoint'
import type { World } from '../world'
import type { Gif, GifEndpoints } from '@/core/api/endpoints/gifs'
import { member } from '../endpoint'
import { optional, text, whole } from '../parameters'
import { addressOf } from '../world'

/** The moving pictures of the project, in place of those that a real server looks up elsewhere. */
const titles: Record<string, string> = {
  hello: 'Hello there',
  party: 'Party time',
  rain: 'Rain on the roof',
  sailing: 'Sailing away',
  sleep: 'Good night',
  yes: 'Yes, yes, yes',
}

/**
 * Without a limit, slice gets undefined as its end and gives the whole list.
 */
export const endpoints: Answers<GifEndpoints> = {
  'gifs/popular': member({ limit: optional(whole) }, ({ limit }, world) => list(world).slice(0, limit)),
  'gifs/search': member({ query: text, limit: optional(whole) }, ({ query, limit }, world) =>
    list(world).filter(({ title }) => title.toLowerCase().includes(query.toLowerCase())).slice(0, limit)),
}

function list(world: World): Gif[] {
  return Object.entries(titles).map(([name, title]) => {
    // The key of a title is also the name of its file, so the two have to be changed together.
    const url = addressOf(world, `/sample/moving/${name}.webp`)
    return { id: name, title, content_description: title, media_formats: { gif: { url }, tinygif: { url } } }
  })
}
