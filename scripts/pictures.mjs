// `node scripts/pictures.mjs` draws the pictures, faces and emojis of the sample world into instance/files/, and the client's icons into public/.
// They are committed; run it after changing a drawing.
import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { chromium } from '@playwright/test'
import { encode } from 'blurhash'
import { findChromium } from './chromium.mjs'
import { ads, appIcons, decorations, emojis, faces, logo, loops, scenes, signs } from './drawings.mjs'

const folder = 'instance/files'
const browser = await chromium.launch({ executablePath: findChromium() })
const page = await browser.newPage()
const records = {}

// A name found in both scenes and faces is drawn once, from faces, because the later spread wins.
// Playwright sends rasterise to the page as source text, so that function can use only its
// argument and what the browser offers, nothing from this module.
for (const [name, { width, height, svg }] of Object.entries({ ...scenes, ...faces })) {
  const { url, pixels, small } = await page.evaluate(rasterise, { svg, width, height })
  // A data URL is a header, a comma and then base64, so the part behind the comma is the file's
  // content.
  const content = Buffer.from(url.split(',')[1], 'base64')
  mkdirSync(`${folder}/sample`, { recursive: true })
  writeFileSync(`${folder}/sample/${name}.webp`, content)
  // The hash comes from the copy 32 pixels wide, which keeps encoding quick. A scene of 1200 × 800
  // is read as 32 × 21, so 2688 numbers, four for each pixel. Width and height passed here must be
  // those of that copy, or encode gets a pixel count that doesn't fit.
  records[name] = { width, height, size: content.length, blurhash: encode(Uint8ClampedArray.from(pixels), small.width, small.height, 4, 3) }
}
writeFileSync('instance/drive/samplePictures.json', `${JSON.stringify(records, null, 2)}\n`)

const framesOfLoop = 14
for (const [name, draw] of Object.entries(loops)) {
  const frames = []
  // The drawing gets its place in the loop as a fraction from 0 to 13/14. It never gets 1, which
  // would repeat the first frame for a drawing that ends where it began.
  for (let index = 0; index < framesOfLoop; index++) {
    const { url } = await page.evaluate(rasterise, { svg: draw(index / framesOfLoop), width: 320, height: 240 })
    frames.push(Buffer.from(url.split(',')[1], 'base64'))
  }
  mkdirSync(`${folder}/sample/moving`, { recursive: true })
  // The size must be the one the frames were painted in. 14 frames of 90 milliseconds make a loop
  // of 1.26 seconds.
  writeFileSync(`${folder}/sample/moving/${name}.webp`, movingPicture(frames, 320, 240, 90))
}

mkdirSync(`${folder}/emoji`, { recursive: true })
for (const [name, svg] of Object.entries(emojis))
  writeFileSync(`${folder}/emoji/${name}.svg`, svg)

mkdirSync(`${folder}/sample/decorations`, { recursive: true })
for (const [name, svg] of Object.entries(decorations))
  writeFileSync(`${folder}/sample/decorations/${name}.svg`, svg)

mkdirSync(`${folder}/sample/ads`, { recursive: true })
for (const [name, svg] of Object.entries(ads))
  writeFileSync(`${folder}/sample/ads/${name}.svg`, svg)

writeFileSync('public/static-assets/icon.svg', logo)
for (const [name, { size, svg }] of Object.entries(signs)) {
  const { url } = await page.evaluate(rasterise, { svg, width: size, height: size, type: 'image/png' })
  const png = Buffer.from(url.split(',')[1], 'base64')
  mkdirSync(dirname(name), { recursive: true })
  // The names in signs are paths without an ending. A favicon's PNG is wrapped into an icon file,
  // any other is written as it is.
  writeFileSync(name.endsWith('favicon') ? `${name}.ico` : `${name}.png`, name.endsWith('favicon') ? icon(png, size) : png)
}

mkdirSync('public/client-assets/app-icons', { recursive: true })
for (const [name, svg] of Object.entries(appIcons)) {
  const [type, ending] = name === 'ios6_dar' || name === 'ios6_or' ? ['image/jpeg', 'jpg'] : ['image/png', 'png']
  const { url } = await page.evaluate(rasterise, { svg, width: 192, height: 192, type })
  writeFileSync(`public/client-assets/app-icons/app_icon_${name}.${ending}`, Buffer.from(url.split(',')[1], 'base64'))
}

await browser.close()

/** Puts still WebP pictures into one that shows them in turn, each for some milliseconds. */
function movingPicture(frames, width, height, duration) {
  // WebP stores sizes as one less, in three bytes with the lowest first: 320 becomes 319, written
  // 3f 01 00.
  const size = Buffer.alloc(6)
  size.writeUIntLE(width - 1, 0, 3)
  size.writeUIntLE(height - 1, 3, 3)
  const times = Buffer.alloc(4)
  times.writeUIntLE(duration, 0, 3)
  // A RIFF chunk is a name of four letters, the length and the content, filled up to an even
  // number of bytes. The length leaves out the filling: 5 bytes of content say 5 and take 14 with
  // the head.
  const chunk = (name, content) => {
    const head = Buffer.alloc(8)
    head.write(name, 'latin1')
    head.writeUInt32LE(content.length, 4)
    return Buffer.concat([head, content, Buffer.alloc(content.length % 2)])
  }
  // The bit of value 2 announces an animation; the three bytes behind it are reserved.
  const isMoving = Buffer.from([2, 0, 0, 0])
  // The order is fixed by the format: features, animation, frames. The zeros in ANIM mean no
  // background colour and endless repeating, those in ANMF put each frame at the upper left
  // corner. The fourth byte of times holds the frame's flags, none of them set.
  const chunks = [
    chunk('VP8X', Buffer.concat([isMoving, size])),
    chunk('ANIM', Buffer.alloc(6)),
    ...frames.map(frame => chunk('ANMF', Buffer.concat([Buffer.alloc(6), size, times, pixelsOf(frame)]))),
  ]
  return chunk('RIFF', Buffer.concat([Buffer.from('WEBP'), ...chunks]))
}

/** The chunk that holds a still picture itself, without colour profile and the like. */
function pixelsOf(frame) {
  // The walk begins behind "RIFF", the length and "WEBP", 12 bytes together, and goes from chunk
  // to chunk over their filling. It looks for lossy image data only, so the frames have to be
  // encoded with a quality below 1.
  for (let at = 12; at < frame.length;) {
    const end = at + 8 + frame.readUInt32LE(at + 4)
    if (frame.toString('latin1', at, at + 4) === 'VP8 ')
      return frame.subarray(at, end + end % 2)
    at = end + end % 2
  }
}

/** An icon file is a short directory in front of a PNG. */
function icon(png, size) {
  // Six bytes of header and one entry of 16 bytes make 22, which is also the offset where the PNG
  // begins. Width and height have one byte each, so a size above 255 throws here.
  const head = Buffer.alloc(22)
  head.writeUInt16LE(1, 2)
  head.writeUInt16LE(1, 4)
  head.writeUInt8(size, 6)
  head.writeUInt8(size, 7)
  head.writeUInt16LE(1, 10)
  head.writeUInt16LE(32, 12)
  head.writeUInt32LE(png.length, 14)
  head.writeUInt32LE(22, 18)
  return Buffer.concat([head, png])
}

/** Runs in the page: browsers are the best painters at hand. */
async function rasterise({ svg, width, height, type = 'image/webp' }) {
  const image = new Image()
  image.src = `data:image/svg+xml,${encodeURIComponent(svg)}`
  // An image that isn't decoded yet would leave the canvas empty.
  await image.decode()
  const draw = (w, h) => {
    const canvas = Object.assign(document.createElement('canvas'), { width: w, height: h })
    const context = canvas.getContext('2d')
    context.drawImage(image, 0, 0, w, h)
    return { canvas, context }
  }
  const small = { width: 32, height: Math.round(32 * height / width) }
  const { context } = draw(small.width, small.height)
  // The pixels are spread into a plain array because the result travels back to Node as serialised
  // data. The quality of 0.82 counts for WebP and JPEG; PNG ignores it.
  return {
    url: draw(width, height).canvas.toDataURL(type, 0.82),
    pixels: [...context.getImageData(0, 0, small.width, small.height).data],
    small,
  }
}
