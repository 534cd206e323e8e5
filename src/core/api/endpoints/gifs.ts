/**
 * Describes a GIF with two sizes of its picture, and the requests that find some.
 */
export interface Gif {
  id: string
  title: string
  content_description: string
  media_formats: { gif: { url: string }, tinygif: { url: string } }
}

export interface GifEndpoints {
  'gifs/popular': { params: { limit?: number }, result: Gif[] }
  'gifs/search': { params: { query: string, limit?: number }, result: Gif[] }
}
