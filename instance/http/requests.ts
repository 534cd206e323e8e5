import type { IncomingMessage } from 'node:http'
import { Buffer } from 'node:buffer'
import busboy from 'busboy'
import { ApiError, fail, refusal } from '../errors'
import { readBody } from './http'

export interface UploadedFile {
  name: string
  type: string
  content: Uint8Array
}

const mostBytesOfJson = 1_000_000
const mostBytesOfFile = 100_000_000

/** No client nests its records like this, and what is deeper can't be written down again. */
const mostLevels = 100

/** The parameters of a request: JSON, or a form where a file comes along. The credential is the field `i`. */
export async function readParameters(request: IncomingMessage): Promise<Record<string, unknown>> {
  try {
    const isForm = request.headers['content-type']?.startsWith('multipart/form-data')
    const params = isForm ? await readForm(request) : parseJson(String(await readBody(request, mostBytesOfJson)))
    const bearer = /^Bearer (\S+)$/.exec(request.headers.authorization ?? '')?.[1]
    return bearer ? { ...params, i: bearer } : params
  }
  catch (error) {
    // Whatever can't be read is the sender's fault: broken JSON, a form without an end, a lost line.
    throw error instanceof ApiError ? error : refusal('INVALID_PARAM')
  }
}

function parseJson(text: string): Record<string, unknown> {
  const body: unknown = JSON.parse(text || '{}')
  const isRecord = typeof body === 'object' && body !== null && !Array.isArray(body)
  return isRecord && !isDeeperThan(mostLevels, body) ? body as Record<string, unknown> : fail('INVALID_PARAM')
}

function isDeeperThan(levels: number, value: unknown): boolean {
  return typeof value === 'object' && value !== null
    && (levels === 0 || Object.values(value).some(inner => isDeeperThan(levels - 1, inner)))
}

function readForm(request: IncomingMessage): Promise<Record<string, string | UploadedFile>> {
  return new Promise((resolve, reject) => {
    const fields: Record<string, string | UploadedFile> = {}
    const parser = busboy({ headers: request.headers, defParamCharset: 'utf8', limits: { files: 1, fileSize: mostBytesOfFile, fields: 20, fieldSize: 10_000 } })
    parser.on('field', (name, value) => fields[name] = value)
    parser.on('file', (name, stream, { filename, mimeType }) => {
      const chunks: Buffer[] = []
      stream.on('data', chunk => chunks.push(chunk))
      stream.on('limit', () => reject(refusal('TOO_LARGE')))
      stream.on('end', () => fields[name] = { name: filename ?? '', type: mimeType, content: Buffer.concat(chunks) })
      stream.on('error', reject)
    })
    parser.on('error', reject)
    parser.on('close', () => resolve(fields))
    request.on('aborted', reject)
    request.pipe(parser)
  })
}
