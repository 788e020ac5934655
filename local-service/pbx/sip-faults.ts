// Simulates faults of the PBX. Each method that adds a fault affects the next request of a type or the next `times`
// ones, and returns a function that removes the fault.
import { FaultQueue } from '../fault-queue'

/** The types of requests that faults can affect. `transfer` is the result of an accepted REFER. */
export const SIP_REQUEST_KINDS = [
  'REGISTER',
  'INVITE',
  're-INVITE',
  'REFER',
  'transfer',
  'INFO',
  'BYE',
  'SUBSCRIBE',
] as const
type RequestKind = (typeof SIP_REQUEST_KINDS)[number]

export function isSipRequestKind(name: string): name is RequestKind {
  return SIP_REQUEST_KINDS.some(kind => kind === name)
}

interface PhoneFaultScope {
  /** Limits the fault to the apps of the extension with this number. */
  extension?: string
  /** The number of affected requests. Default: 1; `Infinity` lasts until the fault is removed. */
  times?: number
}

interface FaultTarget {
  kind: string
  extension: string | undefined
}

export interface SipFault {
  /** The status of the response. If it is missing, there is no response. */
  status?: number
  reason?: string
}

export class SipFaultInjector {
  private readonly queue = new FaultQueue<FaultTarget, SipFault>()

  /** Responds with this status. After a 407, the app can repeat the request with its password. */
  respondWith(
    kind: RequestKind,
    status: number,
    { reason, ...scope }: PhoneFaultScope & { reason?: string } = {},
  ): () => void {
    return this.add(kind, reason ? { status, reason } : { status }, scope)
  }

  silence(kind: RequestKind, scope: PhoneFaultScope = {}): () => void {
    return this.add(kind, {}, scope)
  }

  clear(): void {
    this.queue.clear()
  }

  consume(target: FaultTarget): SipFault | undefined {
    return this.queue.consume(target)
  }

  private add(kind: RequestKind, fault: SipFault, { extension, times }: PhoneFaultScope): () => void {
    const matches = (target: FaultTarget) =>
      target.kind === kind && (!extension || target.extension === extension)
    return this.queue.add(fault, matches, times)
  }
}
