/*
 * Reads the parameters of a request into one plain object, whether they come as JSON or as a form
 * with a file. What can't be read is refused, and sizes are limited.
 */
import type { IncomingMessage } from 'node:http'
import { Buffer } from 'node:buffer'
import busboy from 'busboy'
import { refusal } from './errors'
import { readBody } from './http'

export interface UploadedFile {
  name: string
  type: string
  content: Uint8Array
}

export const mostBytesOfJson = 1_000_000
const mostBytesOfFile = 100_000_000

/** The parameters of a request: JSON, or a form where a file comes along. The credential is the field `i`. */
export async function readParameters(request: IncomingMessage): Promise<Record<string, unknown>> {
  const isForm = request.headers['content-type']?.startsWith('multipart/form-data')
  const params = isForm ? await readForm(request) : parseJson(String(await readBody(request, mostBytesOfJson)))
  const bearer = /^Bearer (\S+)$/.exec(request.headers.authorization ?? '')?.[1]
  // The header comes last and so wins over an `i` in the body.
  return bearer ? { ...params, i: bearer } : params
}

function parseJson(text: string): Record<string, unknown> {
  try {
    // An empty body counts as no parameters. Lists, null and bare values are valid JSON but have
    // no named fields, so they end at the refusal below, like broken JSON.
    const body = JSON.parse(text || '{}')
    if (typeof body === 'object' && body !== null && !Array.isArray(body))
      return body
  }
  catch {}
  throw refusal('INVALID_PARAM')
}

function readForm(request: IncomingMessage): Promise<Record<string, string | UploadedFile>> {
  return new Promise((resolve, reject) => {
    const fields: Record<string, string | UploadedFile> = {}
    const parser = busboy({ headers: request.headers, defParamCharset: 'utf8', limits: { files: 1, fileSize: mostBytesOfFile, fields: 20, fieldSize: 10_000 } })
    parser.on('field', (name, value) => fields[name] = value)
    parser.on('file', (name, stream, { filename, mimeType }) => {
      const chunks: Buffer[] = []
      stream.on('data', chunk => chunks.push(chunk))
      // The stream still ends after this and the parser closes, but a promise that is already
      // rejected ignores that.
      stream.on('limit', () => reject(refusal('TOO_LARGE')))
      stream.on('end', () => fields[name] = { name: filename ?? '', type: mimeType, content: Buffer.concat(chunks) })
    })
    parser.on('error', () => reject(refusal('INVALID_PARAM')))
    // Waits for the close, since the file gets its field only when its stream has ended.
    parser.on('close', () => resolve(fields))
    // `pipe` doesn't pass on that the sender has gone; without this the promise could stay open.
    request.on('aborted', () => reject(refusal('INVALID_PARAM')))
    request.pipe(parser)
  })
}
