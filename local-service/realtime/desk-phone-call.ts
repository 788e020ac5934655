/*
 * Tracks one call from ringing to its end and reports each change through `sendEvent`, starting in
 * the constructor.
 */
import { RealtimeEventType } from '@/core/service/realtime-frames'

/** A call on a desk phone. */
export class DeskPhoneCall {
  private state: 'ringing' | 'answered' | 'ended' = 'ringing'

  constructor(
    readonly uuid: string,
    readonly pbxId: number,
    private readonly sendEvent: (event: Extract<RealtimeEventType, `LINE_EXTENSION_${string}`>) => void,
  ) {
    sendEvent(RealtimeEventType.CallRinging)
  }

  get isRinging(): boolean {
    return this.state === 'ringing'
  }

  get hasEnded(): boolean {
    return this.state === 'ended'
  }

  answer(): void {
    if (!this.isRinging) return
    this.state = 'answered'
    this.sendEvent(RealtimeEventType.CallAnswered)
  }

  hangUp(): void {
    // A ringing call may end directly. Repeated hang-ups send nothing, and `answer` has no effect
    // afterwards.
    if (this.hasEnded) return
    this.state = 'ended'
    this.sendEvent(RealtimeEventType.CallHangup)
  }
}
