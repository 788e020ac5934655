import { WebSocket } from 'ws'
import { type RealtimeCommand, RealtimeEventType, type RealtimeMessage } from '@/core/service/realtime-frames'

const FIRST_PING_MS = 100
const PING_INTERVAL_MS = 30_000
const TOKEN_CHECK_MS = 200
const NO_JSON = 1007

interface Opened {
  /** What the page asked for. */
  address: URL
  pbxId: number
  /** Whether the token that it came with is still good; once it isn't, the connection breaks. */
  isTokenGood: () => boolean
  isSilent: () => boolean
}

/** The realtime connection of one page. */
export class PageConnection {
  readonly address: URL
  readonly pbxId: number
  /** What the page sent, the oldest first. */
  readonly received: RealtimeCommand[] = []
  /** The code with which it ended; 1000 when the page itself closed it. */
  closeCode: number | undefined
  private readonly isSilent: () => boolean

  constructor(
    private readonly socket: WebSocket,
    { address, pbxId, isTokenGood, isSilent }: Opened,
  ) {
    this.address = address
    this.pbxId = pbxId
    this.isSilent = isSilent
    const ping = () => this.tell({ eventType: RealtimeEventType.Ping })
    const timers = [
      setTimeout(ping, FIRST_PING_MS),
      setInterval(ping, PING_INTERVAL_MS),
      setInterval(() => isTokenGood() || this.break(), TOKEN_CHECK_MS),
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

  tell(message: RealtimeMessage): void {
    this.send(JSON.stringify(message))
  }

  send(frame: string): void {
    if (this.isOpen && !this.isSilent()) this.socket.send(frame)
  }

  private read(text: string): void {
    try {
      this.received.push(JSON.parse(text))
    } catch {
      this.socket.close(NO_JSON)
    }
  }

  /** Without a word: the page sees an abnormal end. */
  break(): void {
    this.socket.terminate()
  }
}
