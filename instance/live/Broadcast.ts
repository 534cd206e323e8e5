/*
 * Turns a growing recording into a playlist and segments held in memory. Chunks go into a stream
 * that the conversion reads at its own pace, and each finished file lands in a map from which
 * fileAt answers. Readers are held back until the root playlist is there or the conversion has
 * ended.
 */
import type { Content } from '../http/http'

/** Copies what a camera records into pieces that players take, without decoding it. Only the newest are kept. */
export class Broadcast {
  readonly #files = new Map<string, Content>()
  readonly #isPlayable: Promise<unknown>
  #recording!: ReadableStreamDefaultController<Uint8Array>

  constructor(readonly playbackId: string) {
    const recording = new ReadableStream<Uint8Array>({ start: controller => void (this.#recording = controller) })
    this.#isPlayable = new Promise<void>((resolve) => {
      // Whichever resolve comes first counts. The one in finally frees the waiting readers when
      // the conversion fails before a root playlist exists; they then get undefined.
      this.#convert(recording, resolve)
        .catch((error: Error) => console.warn('A broadcast can\'t be played:', error.message))
        .finally(resolve)
    })
  }

  write(chunk: Uint8Array): void {
    this.#recording.enqueue(chunk)
  }

  /**
   * Chunks already queued are still read after closing, but a write after this throws.
   */
  end(): void {
    this.#recording.close()
  }

  /** Whoever comes at the very beginning waits for the first piece. */
  async fileAt(path: string): Promise<Content | undefined> {
    await this.#isPlayable
    return this.#files.get(path)
  }

  async #convert(recording: ReadableStream<Uint8Array>, onPlayable: () => void): Promise<void> {
    const { BufferTarget, CmafOutputFormat, Conversion, HlsOutputFormat, Input, MP4, Output, PathedTarget, ReadableStreamSource, WEBM } = await import('mediabunny')
    const format = new HlsOutputFormat({
      segmentFormat: new CmafOutputFormat(),
      live: true,
      maxLiveSegmentCount: 6,
      getPlaylistPath: () => `${this.playbackId}/pictures.m3u8`,
      onSegmentPopped: path => void this.#files.delete(path),
    })
    const target = new PathedTarget(`${this.playbackId}.m3u8`, ({ path, mimeType, isRoot }) => new BufferTarget({
      onFinalize: (buffer) => {
        // Stored before the readers are let go, so the first of them finds the file. A playlist
        // finished again under its path replaces the earlier one.
        this.#files.set(path, { body: new Uint8Array(buffer), type: mimeType })
        if (isRoot)
          onPlayable()
      },
    }))
    const input = new Input({ formats: [WEBM, MP4], source: new ReadableStreamSource(recording) })
    const conversion = await Conversion.init({ input, output: new Output({ format, target }) })
    await conversion.execute()
  }
}
