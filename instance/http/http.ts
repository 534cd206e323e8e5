/*
 * Turns content into HTTP answers, and request bodies and addresses into values that other code
 * can use. Content with an address goes through sendContent, which settles caching first, then
 * compression, and offers byte ranges only where nothing was compressed. JSON goes through
 * sendJson and is marked as not to be stored. Both end in send, which writes the length and the
 * body last, so other headers have to be set before it.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import { Buffer } from 'node:buffer'
import { createHash } from 'node:crypto'
import { brotliCompressSync, constants, gzipSync } from 'node:zlib'
import { fail } from '../errors'

export interface Content {
  body: string | Uint8Array
  type: string
  /** a year for what never changes under its address; otherwise the browser asks each time */
  isForever?: boolean
  headers?: Record<string, string>
}

/** More would take seconds, in which nobody gets an answer. */
const mostCompressed = 5_000_000
const compressible = /^(?:text\/|application\/(?:json|javascript|manifest)|image\/svg)/

/** Files are compressed once and well, answers each time and quickly. */
const compressedFiles = new Map<string, Buffer>()

export function sendContent(request: IncomingMessage, response: ServerResponse, { body, type, isForever, headers }: Content) {
  const content = Buffer.from(body)
  const tag = `"${createHash('sha1').update(content).digest('base64url')}"`
  response.setHeader('Content-Type', type)
  response.setHeader('Cache-Control', isForever ? 'public, max-age=31536000, immutable' : 'no-cache')
  response.setHeader('ETag', tag)
  response.setHeader('X-Content-Type-Options', 'nosniff')
  for (const [name, value] of Object.entries(headers ?? {}))
    response.setHeader(name, value)
  // The caching headers are set by now, so the 304 carries them, and neither compression nor a
  // body is spent on a browser that has this very content.
  if (request.headers['if-none-match'] === tag) {
    response.writeHead(304).end()
    return
  }
  const encoding = encodingFor(request, type, content)
  if (encoding) {
    // The tag is a hash of the content, so changed content gets a new key, and the encoding in
    // front keeps the br and gzip forms of the same content apart.
    const key = `${encoding}${tag}`
    const compressed = compressedFiles.get(key) ?? compress(content, encoding, 9)
    compressedFiles.set(key, compressed)
    send(request, response, 200, compressed, encoding)
  }
  else {
    sendWholeOrPart(request, response, content)
  }
}

/** A page of the instance's own. */
export function sendPage(request: IncomingMessage, response: ServerResponse, title: string, text: string) {
  const body = `<!doctype html><meta name="viewport" content="width=device-width"><title>${title}</title><p>${text}</p>`
  sendContent(request, response, { type: 'text/html; charset=utf-8', body })
}

/** Players ask for a part when somebody jumps within a sound or a film. */
function sendWholeOrPart(request: IncomingMessage, response: ServerResponse, content: Buffer) {
  response.setHeader('Accept-Ranges', 'bytes')
  // Only a single range with a start is understood. Anything else, such as bytes=-500 or several
  // ranges, leaves first undefined and gets the whole content with 200.
  const [, first, last] = /^bytes=(\d+)-(\d*)$/.exec(request.headers.range ?? '') ?? []
  if (first === undefined)
    return send(request, response, 200, content)
  const start = Number(first)
  // The last byte of a range counts, the end of subarray does not: bytes=8-12 of 25 bytes cuts
  // from 8 to 13 and gives 5 bytes. An end beyond the content is cut down to it, while a start
  // beyond it leaves an empty part, hence the 416.
  const part = content.subarray(start, last ? Number(last) + 1 : undefined)
  response.setHeader('Content-Range', part.length ? `bytes ${start}-${start + part.length - 1}/${content.length}` : `bytes */${content.length}`)
  send(request, response, part.length ? 206 : 416, part)
}

export function sendJson(request: IncomingMessage, response: ServerResponse, status: number, text: string) {
  const content = Buffer.from(text)
  const encoding = encodingFor(request, 'application/json', content)
  response.setHeader('Content-Type', 'application/json; charset=utf-8')
  response.setHeader('Cache-Control', 'no-store')
  send(request, response, status, encoding ? compress(content, encoding, 4) : content, encoding)
}

function encodingFor({ headers }: IncomingMessage, type: string, content: Buffer): 'br' | 'gzip' | undefined {
  if (content.length < 1000 || content.length > mostCompressed || !compressible.test(type))
    return undefined
  const accepted = String(headers['accept-encoding'] ?? '')
  return /\bbr\b/.test(accepted) ? 'br' : /\bgzip\b/.test(accepted) ? 'gzip' : undefined
}

function compress(content: Buffer, encoding: 'br' | 'gzip', quality: number): Buffer {
  return encoding === 'br'
    ? brotliCompressSync(content, { params: { [constants.BROTLI_PARAM_QUALITY]: quality } })
    : gzipSync(content, { level: quality })
}

function send(request: IncomingMessage, response: ServerResponse, status: number, content: Buffer, encoding?: string) {
  if (encoding) {
    response.setHeader('Content-Encoding', encoding)
    response.setHeader('Vary', 'Accept-Encoding')
  }
  response.setHeader('Content-Length', content.length)
  // HEAD gets the same headers, Content-Length included, without the body.
  response.writeHead(status).end(request.method === 'HEAD' ? undefined : content)
}

/** Reads a body up to a size. What is longer is let past and refused at its end: only then does the sender listen. */
export async function readBody(request: IncomingMessage, mostBytes: number): Promise<Buffer> {
  const chunks: Buffer[] = []
  let size = 0
  // The loop goes on after the limit is passed, but further chunks are dropped, so an oversized
  // body costs time and not memory.
  for await (const chunk of request) {
    size += chunk.length
    if (size <= mostBytes)
      chunks.push(chunk)
  }
  return size <= mostBytes ? Buffer.concat(chunks) : fail('TOO_LARGE')
}

export function parseAddress(address: string, base: string): URL | null {
  return URL.canParse(address, base) ? new URL(address, base) : null
}
