import { WebSocket } from 'ws'
import { type RealtimeCommand, RealtimeEventType, type RealtimeMessage } from '@/core/service/realtime-frames'

const FIRST_PING_MS = 100
const PING_INTERVAL_MS = 30_000
const TOKEN_CHECK_MS = 200
const INVALID_DATA = 1007

interface ConnectionOptions {
  /** The address that the page requested. */
  address: URL
  pbxId: number
  /** Returns whether the token of the connection is still valid. If not, the connection is closed. */
  isTokenValid: () => boolean
  isSilent: () => boolean
}

/** The realtime connection of one page. */
export class PageConnection {
  readonly address: URL
  readonly pbxId: number
  /** All messages of the page, the oldest first. */
  readonly received: RealtimeCommand[] = []
  /** The code with which the connection was closed: 1000 if the page has closed it. */
  closeCode: number | undefined
  private readonly isSilent: () => boolean

  constructor(
    private readonly socket: WebSocket,
    { address, pbxId, isTokenValid, isSilent }: ConnectionOptions,
  ) {
    this.address = address
    this.pbxId = pbxId
    this.isSilent = isSilent
    const ping = () => this.sendMessage({ eventType: RealtimeEventType.Ping })
    const timers = [
      setTimeout(ping, FIRST_PING_MS),
      setInterval(ping, PING_INTERVAL_MS),
      setInterval(() => isTokenValid() || this.break(), TOKEN_CHECK_MS),
    ]
    socket.on('message', data => this.read(String(data)))
    socket.on('error', () => {})
    socket.on('close', code => {
      this.closeCode = code
      for (const timer of timers) clearTimeout(timer)
    })
  }

  get isOpen(): boolean {
    return this.socket.readyState === WebSocket.OPEN
  }

  sendMessage(message: RealtimeMessage): void {
    this.send(JSON.stringify(message))
  }

  send(frame: string): void {
    if (this.isOpen && !this.isSilent()) this.socket.send(frame)
  }

  private read(text: string): void {
    try {
      this.received.push(JSON.parse(text))
    } catch {
      this.socket.close(INVALID_DATA)
    }
  }

  /** Ends the connection without a close frame, which the page reports as an abnormal closure. */
  break(): void {
    this.socket.terminate()
  }
}
