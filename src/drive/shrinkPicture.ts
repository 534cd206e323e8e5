const longestSide = 2048

/** Encodes a picture anew, made smaller where it is larger than people look at. */
export async function shrinkPicture(file: Blob, type: string, quality: number): Promise<Blob> {
  const picture = file.type === 'image/svg+xml' ? await drawnBySvg(file) : await createImageBitmap(file)
  if (!picture.width || !picture.height)
    throw new Error('The picture has no size of its own')
  const scale = Math.min(1, longestSide / Math.max(picture.width, picture.height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.round(picture.width * scale))
  canvas.height = Math.max(1, Math.round(picture.height * scale))
  const context = canvas.getContext('2d')!
  // Down to half the size the quick way still looks at every pixel.
  if (scale < 0.5)
    context.imageSmoothingQuality = 'high'
  context.drawImage(picture, 0, 0, canvas.width, canvas.height)
  if (picture instanceof ImageBitmap)
    picture.close()
  return new Promise((resolve, reject) => {
    canvas.toBlob(blob => blob ? resolve(blob) : reject(new Error(`No ${type} could be made`)), type, quality)
  })
}

/** Only an `<img>` draws an SVG, and there it can neither run scripts nor load anything. */
async function drawnBySvg(file: Blob) {
  const image = new Image()
  image.src = URL.createObjectURL(file)
  try {
    await image.decode()
    return image
  }
  finally {
    URL.revokeObjectURL(image.src)
  }
}
