// Simulates faults of the PBX. Each method affects the next request of a type or the next `times` ones. The returned
// function removes the fault.
import { Instructions } from '../instructions'

/** The types of requests. `transfer` is the result of an accepted REFER. */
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

interface PhoneFaultRange {
  /** Limits the fault to the apps of the extension with this number. */
  extension?: string
  /** The number of affected requests. Default: 1; `Infinity` lasts until the fault is removed. */
  times?: number
}

interface Occasion {
  kind: string
  extension: string | undefined
}

export interface PhoneFault {
  /** The status of the response. If it is missing, there is no response. */
  status?: number
  reason?: string
}

export class PhoneFaults {
  private readonly instructions = new Instructions<Occasion, PhoneFault>()

  /** Responds with this status. After a 407, the app can repeat the request with its password. */
  answer(
    kind: RequestKind,
    status: number,
    { reason, ...range }: PhoneFaultRange & { reason?: string } = {},
  ): () => void {
    return this.tell(kind, reason ? { status, reason } : { status }, range)
  }

  silence(kind: RequestKind, range: PhoneFaultRange = {}): () => void {
    return this.tell(kind, {}, range)
  }

  clear(): void {
    this.instructions.clear()
  }

  take(occasion: Occasion): PhoneFault | undefined {
    return this.instructions.take(occasion)
  }

  private tell(kind: RequestKind, fault: PhoneFault, { extension, times }: PhoneFaultRange): () => void {
    const fits = (occasion: Occasion) =>
      occasion.kind === kind && (!extension || occasion.extension === extension)
    return this.instructions.tell(fault, fits, times)
  }
}
