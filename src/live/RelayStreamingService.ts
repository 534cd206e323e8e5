import { reactive } from 'vue'
import { buildSettings } from '@/core/buildSettings'

export interface RelayStreamConfig {
  streamKey: string
  /** where the relay hands the picture on */
  rtmpUrl?: string
  videoCodec?: string
  audioCodec?: string
}

export interface RelayStreamStatus {
  isConnected: boolean
  isStreaming: boolean
  /** what went wrong last, until something goes well again */
  error?: string
}

const connectionTime = 10_000
const recordingTypes = [
  'video/webm;codecs=vp9,opus',
  'video/webm;codecs=vp8,opus',
  'video/webm;codecs=h264,opus',
  'video/webm',
  'video/mp4;codecs=h264,aac',
  'video/mp4',
]

/** The stream's key is part of the address: it must not be logged. */
export function relayAddress(relay: string, { streamKey, rtmpUrl, videoCodec, audioCodec }: RelayStreamConfig): string {
  const query = new URLSearchParams({ key: streamKey })
  for (const [name, value] of Object.entries({ url: rtmpUrl, video: videoCodec, audio: audioCodec })) {
    if (value)
      query.set(name, value)
  }
  return `${relay}?${query}`
}

const messageOf = (error: unknown, otherwise: string) => error instanceof Error ? error.message : otherwise

/** Records the camera and sends it to the relay, which brings it to the viewers. */
class RelayStreamingService {
  readonly status: RelayStreamStatus = reactive({ isConnected: false, isStreaming: false })
  private socket?: WebSocket
  private recorder?: MediaRecorder
  private media?: MediaStream

  /** Resolves with true once the relay listens. */
  connect(config: RelayStreamConfig): Promise<boolean> {
    this.dropSocket()
    let socket: WebSocket
    try {
      socket = new WebSocket(relayAddress(buildSettings.liveRelayUrl ?? '', config))
    }
    catch (error) {
      this.status.error = messageOf(error, 'Unknown connection error')
      return Promise.resolve(false)
    }
    this.socket = socket
    return new Promise((resolve, reject) => {
      const timer = setTimeout(() => {
        // Opened later, it would keep a stream on the air that nobody knows of.
        if (this.socket === socket)
          this.dropSocket()
        reject(new Error('WebSocket connection timeout'))
      }, connectionTime)

      const whileOurs = <E>(react: (event: E) => void) => (event: E) => {
        if (this.socket === socket)
          react(event)
      }
      socket.onopen = whileOurs(() => {
        clearTimeout(timer)
        this.status.isConnected = true
        this.status.error = undefined
        resolve(true)
      })
      socket.onerror = whileOurs((event: Event) => {
        clearTimeout(timer)
        this.status.error = 'Failed to connect to streaming server'
        reject(event)
      })
      socket.onmessage = ({ data }) => typeof data === 'string' && console.info('The relay says:', data)
      socket.onclose = whileOurs(({ code }: CloseEvent) => {
        clearTimeout(timer)
        this.status.isConnected = false
        this.status.isStreaming = false
        if (code !== 1000)
          this.status.error = `Connection closed unexpectedly (Code: ${code})`
        resolve(false)
      })
    })
  }

  /** Tells whether the recording has begun; if not, the status says why. */
  async startStreaming(media: MediaStream): Promise<boolean> {
    const { socket } = this
    if (socket?.readyState !== WebSocket.OPEN) {
      this.status.error = 'WebSocket not connected'
      return false
    }
    try {
      this.media = media
      const mimeType = recordingTypes.find(type => MediaRecorder.isTypeSupported(type))
      if (!mimeType)
        throw new Error('No supported MIME type found')
      const recorder = new MediaRecorder(media, { mimeType, videoBitsPerSecond: 2_500_000, audioBitsPerSecond: 128_000 })
      recorder.ondataavailable = ({ data }) => {
        if (data.size > 0 && socket.readyState === WebSocket.OPEN)
          socket.send(data)
      }
      recorder.onerror = () => {
        this.status.error = 'Media recording error'
        this.status.isStreaming = false
      }
      recorder.onstop = () => {
        if (this.recorder === recorder)
          this.status.isStreaming = false
      }
      recorder.start(100)
      this.recorder = recorder
      this.status.isStreaming = true
      this.status.error = undefined
      return true
    }
    catch (error) {
      this.status.error = messageOf(error, 'Failed to start streaming')
      return false
    }
  }

  /** Also ends the camera, whose light goes out. */
  stopStreaming(): void {
    if (this.recorder && this.recorder.state !== 'inactive')
      this.recorder.stop()
    this.recorder = undefined
    this.media?.getTracks().forEach(track => track.stop())
    this.media = undefined
    this.status.isStreaming = false
  }

  disconnect(): void {
    this.stopStreaming()
    this.dropSocket()
  }

  getStats(): RelayStreamStatus {
    return { ...this.status }
  }

  /** A socket that isn't ours any more is closed, and nobody listens to it. */
  private dropSocket(): void {
    const { socket } = this
    this.socket = undefined
    this.status.isConnected = false
    this.status.isStreaming = false
    // Closed while it connects, the browser would write its address into the console, and so the key.
    if (socket?.readyState === WebSocket.CONNECTING)
      socket.onopen = () => socket.close(1000)
    else
      socket?.close(1000)
  }
}

export const relayStreaming = new RelayStreamingService()
