import type { IncomingMessage, ServerResponse } from 'node:http'
import type { World } from '../world'
import { existsSync, readFileSync, statSync } from 'node:fs'
import { extname, join, normalize, sep } from 'node:path'
import { fileURLToPath } from 'node:url'
import { endpointNames } from '../api'
import { liveAddresses } from '../live/addresses'
import { livePicture } from '../live/playback'
import { verifyEmail } from '../security/endpoints'
import { findPerson } from '../users/people'
import { withAdNetwork } from './contentPolicy'
import { parseAddress, sendContent, sendJson } from './http'
import { summaryOf } from './linkSummaries'

const project = fileURLToPath(new URL('../..', import.meta.url))
const client = join(project, 'dist')
const ownFiles = join(project, 'instance', 'files')
/** part of the built client, and all that there is of it in development */
const publicFiles = join(project, 'public')
const twemoji = join(project, 'node_modules', '@twemoji', 'svg')

const types: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.mp3': 'audio/mpeg',
  '.mp4': 'video/mp4',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.webmanifest': 'application/manifest+json',
  '.mpegts': 'video/mp2t',
  '.webm': 'video/webm',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
}

/** The file behind a path, if there is one inside the folder. */
function fileIn(folder: string, path: string): string | undefined {
  const file = normalize(join(folder, path))
  return file.startsWith(folder + sep) && existsSync(file) && statSync(file).isFile() ? file : undefined
}

/** All that isn't API or stream: files, pictures and the client itself, which answers every other path. */
export async function serveAddress(world: World, request: IncomingMessage, response: ServerResponse, { pathname, searchParams }: URL) {
  let path: string
  try {
    path = decodeURIComponent(pathname)
  }
  catch {
    response.writeHead(400).end()
    return
  }
  const sendFile = (file: string, isForever = false, headers?: Record<string, string>) =>
    sendContent(request, response, { body: readFileSync(file), type: types[extname(file)] ?? 'application/octet-stream', isForever, headers })

  if (path.startsWith('/files/'))
    return sendUpload(world, request, response, path)
  if (path.startsWith('/proxy/')) {
    const address = parseAddress(searchParams.get('url') ?? '', world.url)
    // Nothing is fetched from outside.
    if (address?.origin !== world.url || address.pathname.startsWith('/proxy/'))
      return response.writeHead(404).end()
    response.setHeader('Access-Control-Allow-Origin', '*')
    return serveAddress(world, request, response, address)
  }
  if (path.startsWith('/avatar/@')) {
    const [username = '', host] = path.slice('/avatar/@'.length).split('@')
    const isOurs = !host || host === new URL(world.url).host
    const { avatarUrl } = findPerson(world.db, username, isOurs ? null : host) ?? {}
    return response.writeHead(302, { Location: avatarUrl ?? '/static-assets/user-unknown.png' }).end()
  }
  if (path.startsWith('/verify-email/')) {
    const person = verifyEmail(world, path.slice('/verify-email/'.length))
    return sendContent(request, response, {
      type: 'text/html; charset=utf-8',
      body: `<!doctype html><meta name="viewport" content="width=device-width"><title>E-mail</title><p>${
        person ? 'Your address is confirmed.' : 'This link is not valid, or has been used already.'} <a href="/">Go on</a></p>`,
    })
  }
  if (path === '/queue') {
    return sendContent(request, response, {
      type: 'text/html; charset=utf-8',
      body: '<!doctype html><meta name="viewport" content="width=device-width"><title>Queue</title><p>Nothing leaves this instance, so no job waits.</p>',
    })
  }
  if (path.startsWith('/playback/')) {
    response.setHeader('Access-Control-Allow-Origin', '*')
    const picture = await livePicture(world, path.slice('/playback/'.length))
    if (picture)
      return sendContent(request, response, picture)
    const sample = fileIn(ownFiles, path)
    return sample ? sendFile(sample) : response.writeHead(404).end()
  }
  if (path.startsWith('/twemoji/')) {
    const file = fileIn(twemoji, path.slice('/twemoji/'.length))
    return file ? sendFile(file, true) : response.writeHead(404).end()
  }

  if (path === '/1/api.js' || path === '/recaptcha/api.js')
    return sendFile(join(ownFiles, 'captcha.js'))
  if (path === '/api-doc')
    return sendContent(request, response, { type: 'text/html; charset=utf-8', body: listOfEndpoints() })
  if (path === '/url') {
    response.setHeader('Access-Control-Allow-Origin', '*')
    return sendJson(request, response, 200, JSON.stringify(summaryOf(world, searchParams.get('url') ?? '')))
  }

  const file = fileIn(client, path) ?? fileIn(ownFiles, path) ?? fileIn(publicFiles, path) ?? (world.folder ? fileIn(world.folder, path) : undefined)
  if (file)
    return sendFile(file, path.startsWith('/assets/'))
  const page = fileIn(client, 'index.html')
  if (page) {
    return sendContent(request, response, {
      type: 'text/html; charset=utf-8',
      body: readFileSync(page, 'utf8').replace('</head>', () => `${settingsTag(world)}${colorTag(world)}</head>`),
      headers: { 'Content-Security-Policy': withAdNetwork(readFileSync(join(client, 'content-security-policy.txt'), 'utf8'), world) },
    })
  }
  response.writeHead(503, { 'Content-Type': 'text/plain' }).end('The client isn\'t built yet: npm run build\n')
}

function listOfEndpoints(): string {
  const items = endpointNames().map(name => `<li><code>POST /api/${name}</code></li>`)
  return `<!doctype html><title>API</title><h1>API</h1><p>JSON in and out, the credential in the field <code>i</code>.</p><ul>${items.join('')}</ul>`
}

/** Uploads share the client's origin: whatever they hold, nothing in them may run there. */
function sendUpload({ db }: World, request: IncomingMessage, response: ServerResponse, path: string) {
  const file = db.files.find(({ url }) => url === path)
  if (!file?.content)
    return response.writeHead(404).end()
  sendContent(request, response, {
    body: file.content,
    type: file.type,
    isForever: true,
    headers: {
      'Access-Control-Allow-Origin': '*',
      'Content-Disposition': `inline; filename*=UTF-8''${encodeURIComponent(String(Buffer.from(file.name)))}`,
      'Content-Security-Policy': 'default-src \'none\'; style-src \'unsafe-inline\'; sandbox',
    },
  })
}

/** Tells the client where live pictures go and come from, that captchas are the instance's own, and what else it was started with. */
function settingsTag({ url, pageSettings }: World): string {
  return metaTag('pruffo-settings', JSON.stringify({ ...liveAddresses(url), hcaptchaUrl: '', recaptchaUrl: '', ...pageSettings }))
}

/** The colour behind the instance's name, which notes show. */
function colorTag({ meta }: World): string {
  return meta.themeColor ? metaTag('theme-color-orig', meta.themeColor) : ''
}

function metaTag(name: string, content: string): string {
  return `<meta name="${name}" content="${content.replaceAll('&', '&amp;').replaceAll('"', '&quot;')}">`
}
