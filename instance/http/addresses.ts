/*
 * Answers plain HTTP requests by turning a path into one of three things: a handler from the table
 * of addresses, a file on disk, or the client's page. A handler gets the whole exchange, with the
 * path cut down to what follows its folder, and answers the request itself. Files are looked up
 * through fileIn, and a proxied address starts over at serveAddress. The client's page gets its
 * settings as meta tags, put in anew for each request.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { World } from '../world'
import { existsSync, readFileSync, statSync } from 'node:fs'
import { extname, join, normalize, sep } from 'node:path'
import { fileURLToPath } from 'node:url'
import { parseAcct } from '@/core/text/acct'
import { endpointNames } from '../api'
import { liveAddresses } from '../live/addresses'
import { livePicture } from '../live/playback'
import { verifyEmail } from '../security/endpoints'
import { findPerson } from '../users/people'
import { withAdNetwork } from './contentPolicy'
import { parseAddress, sendContent, sendJson, sendPage } from './http'
import { summaryOf } from './linkSummaries'

const project = fileURLToPath(new URL('../..', import.meta.url))
const client = join(project, '.cache', 'client')
const ownFiles = join(project, 'instance', 'files')
/** part of the built client, and all that there is of it in development */
const publicFiles = join(project, 'public')
const twemoji = join(project, 'node_modules', '@twemoji', 'svg')

/**
 * An ending that isn't listed here is sent as application/octet-stream, so a new kind of file
 * needs its entry.
 */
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
  // Normalizing resolves any .. before the comparison, so a path that climbs out no longer starts
  // with the folder. The separator keeps a neighbour such as public-old from passing for public.
  const file = normalize(join(folder, path))
  return file.startsWith(folder + sep) && existsSync(file) && statSync(file).isFile() ? file : undefined
}

interface Exchange {
  world: World
  request: IncomingMessage
  response: ServerResponse
  /** the decoded path, or what follows the name of its folder */
  path: string
  query: URLSearchParams
}

/** What isn't simply a file: whole paths, and folders with all that is in them. */
const addresses: Record<string, (exchange: Exchange) => unknown> = {
  '/files/': sendUpload,
  '/proxy/': sendForProxy,
  '/avatar/': leadToAvatar,
  '/verify-email/': confirmEmail,
  '/playback/': sendLivePicture,
  '/twemoji/': exchange => sendFile(exchange, fileIn(twemoji, exchange.path), true),
  '/1/api.js': sendCaptcha,
  '/recaptcha/api.js': sendCaptcha,
  '/api-doc': ({ request, response }) => sendPage(request, response, 'API', listOfEndpoints()),
  '/queue': ({ request, response }) => sendPage(request, response, 'Queue', 'Nothing leaves this instance, so no job waits.'),
  '/url': sendSummary,
}

/** All that isn't API or stream: files, pictures and the client itself, which answers every other path but those of its own files. */
export async function serveAddress(world: World, request: IncomingMessage, response: ServerResponse, { pathname, searchParams: query }: URL) {
  const path = decoded(pathname)
  const exchange = { world, request, response, path, query }
  // A key that ends in a slash matches all that is below it, any other only the exact path: /url
  // matches, /url/x doesn't. The first match in the order of the table wins.
  const name = Object.keys(addresses).find(name => name.endsWith('/') ? path.startsWith(name) : path === name)
  if (name)
    return addresses[name]!({ ...exchange, path: path.slice(name.length) })
  // The first folder that has the file wins, so the built client goes before the instance's own
  // files, and those before the public ones. The world's folder comes last, if it has one.
  const file = fileIn(client, path) ?? fileIn(ownFiles, path) ?? fileIn(publicFiles, path) ?? (world.folder ? fileIn(world.folder, path) : undefined)
  const isAsset = path.startsWith('/assets/')
  // A missing asset has to give 404. With the client's page in its place, the browser would get
  // HTML where it expects a script or a style.
  return file || isAsset ? sendFile(exchange, file, isAsset) : sendClient(exchange)
}

/** A lone percent sign stays as it is: people write `/tags/100%`. */
function decoded(path: string): string {
  // decodeURIComponent throws on a percent sign without two hex digits behind it.
  try {
    return decodeURIComponent(path)
  }
  catch {
    return path
  }
}

function sendFile({ request, response }: Exchange, file: string | undefined, isForever = false) {
  if (!file)
    return response.writeHead(404).end()
  sendContent(request, response, { body: readFileSync(file), type: types[extname(file)] ?? 'application/octet-stream', isForever })
}

function sendClient({ world, request, response }: Exchange) {
  // Read from disk at each request, so a new build shows without a restart. Until there is one,
  // the answer is 503.
  const page = fileIn(client, 'index.html')
  if (!page)
    return response.writeHead(503, { 'Content-Type': 'text/plain' }).end('The client isn\'t built yet: npm run build\n')
  // The tags are put in by a function because replace would expand signs such as $& in a plain
  // string, and the settings may contain them.
  sendContent(request, response, {
    type: 'text/html; charset=utf-8',
    body: readFileSync(page, 'utf8').replace('</head>', () => `${settingsTag(world)}${colorTag(world)}</head>`),
    headers: { 'Content-Security-Policy': withAdNetwork(readFileSync(join(client, 'content-security-policy.txt'), 'utf8'), world) },
  })
}

function sendForProxy({ world, request, response, query }: Exchange) {
  // An address that can't be read ends in 404 as well, since its origin is then undefined. The
  // comparison needs world.url to be a bare origin without a slash at the end.
  const address = parseAddress(query.get('url') ?? '', world.url)
  // Nothing is fetched from outside.
  if (address?.origin !== world.url || address.pathname.startsWith('/proxy/'))
    return response.writeHead(404).end()
  // Set before the address is handed on, because serveAddress finishes the response.
  response.setHeader('Access-Control-Allow-Origin', '*')
  return serveAddress(world, request, response, address)
}

function leadToAvatar({ world, response, path }: Exchange) {
  const { username, host } = parseAcct(path)
  // A name without a host, or with this instance's own, belongs to a local person, and those are
  // looked up with null as host.
  const isOurs = !host || host === new URL(world.url).host
  // If nobody is found, the empty object leaves avatarUrl undefined and the default picture is
  // used.
  const { avatarUrl } = findPerson(world.db, username, isOurs ? null : host) ?? {}
  response.writeHead(302, { Location: avatarUrl ?? '/static-assets/user-unknown.png' }).end()
}

function confirmEmail({ world, request, response, path }: Exchange) {
  const result = verifyEmail(world, path) ? 'Your address is confirmed.' : 'This link is not valid, or has been used already.'
  sendPage(request, response, 'E-mail', `${result} <a href="/">Go on</a>`)
}

async function sendLivePicture(exchange: Exchange) {
  const { world, request, response, path } = exchange
  response.setHeader('Access-Control-Allow-Origin', '*')
  // A live picture goes first. Otherwise the path is looked up among the files in playback, and
  // gives 404 if it isn't there either.
  const picture = await livePicture(world, path)
  if (picture)
    sendContent(request, response, picture)
  else
    sendFile(exchange, fileIn(join(ownFiles, 'playback'), path))
}

function sendCaptcha(exchange: Exchange) {
  // The path is fixed, so it needs no check by fileIn, but the file has to exist: reading it would
  // throw.
  sendFile(exchange, join(ownFiles, 'captcha.js'))
}

function sendSummary({ world, request, response, query }: Exchange) {
  response.setHeader('Access-Control-Allow-Origin', '*')
  sendJson(request, response, 200, JSON.stringify(summaryOf(world, query.get('url') ?? '')))
}

function listOfEndpoints(): string {
  const items = endpointNames().map(name => `<li><code>POST /api/${name}</code></li>`)
  return `JSON in and out, the credential in the field <code>i</code>.<ul>${items.join('')}</ul>`
}

/** Uploads share the client's origin: whatever they hold, nothing in them may run there. */
function sendUpload({ world: { db }, request, response, path }: Exchange) {
  // The path arrives decoded, so it is compared with the stored url in that form.
  const file = db.files.find(({ url }) => url === `/files/${path}`)
  if (!file?.content)
    return response.writeHead(404).end()
  // Taking the name through a Buffer replaces half surrogate pairs, on which encodeURIComponent
  // would throw. The sandbox in the policy cuts an opened upload off from the client's origin, and
  // inline styles are all that it may load.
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
  // The settings that the world was started with come last and so override those before them.
  return metaTag('pruffo-settings', JSON.stringify({ ...liveAddresses(url), hcaptchaUrl: '', recaptchaUrl: '', ...pageSettings }))
}

/** The colour behind the instance's name, which notes show. */
function colorTag({ meta }: World): string {
  return meta.themeColor ? metaTag('theme-color-orig', meta.themeColor) : ''
}

function metaTag(name: string, content: string): string {
  // Ampersands have to go first: the other way round, a quote would become &quot; and then
  // &amp;quot;. The quotes matter because the content is often JSON and stands within double
  // quotes itself.
  return `<meta name="${name}" content="${content.replaceAll('&', '&amp;').replaceAll('"', '&quot;')}">`
}
