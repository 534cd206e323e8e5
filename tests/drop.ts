import type { Locator } from '@playwright/test'
import { resolve } from 'node:path'

/** Drops something from outside the browser, which lets it only be copied: a file by its path, or a text. */
export async function drop(target: Locator, { file, text }: { file?: string, text?: string }) {
  const { x, y, width, height } = (await target.boundingBox())!
  const devtools = await target.page().context().newCDPSession(target.page())
  for (const type of ['dragEnter', 'dragOver', 'drop'] as const) {
    await devtools.send('Input.dispatchDragEvent', {
      type,
      x: x + width / 2,
      y: y + height / 2,
      data: {
        items: text ? [{ mimeType: 'text/plain', data: text }] : [],
        files: file ? [resolve(file)] : [],
        dragOperationsMask: 1,
      },
    })
  }
}
