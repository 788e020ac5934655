// What goes wrong at the PBX when told to; a verb tells what happens to the next request of a kind, or to
// `times` of them, or until the function that it returns is called.
import { Instructions } from '../instructions'

/** A `transfer` is what comes of a REFER that was accepted. */
export const REQUEST_KINDS = [
  'REGISTER',
  'INVITE',
  're-INVITE',
  'REFER',
  'transfer',
  'INFO',
  'BYE',
  'SUBSCRIBE',
] as const
type RequestKind = (typeof REQUEST_KINDS)[number]

export function isRequestKind(name: string): name is RequestKind {
  return REQUEST_KINDS.some(kind => kind === name)
}

interface PhoneFaultRange {
  /** The number of the one extension whose apps it happens to. */
  extension?: string
  /** Once, unless told otherwise; `Infinity` lasts until it is ended. */
  times?: number
}

interface Occasion {
  kind: string
  extension: string | undefined
}

export interface PhoneFault {
  /** Without it there is no answer at all. */
  status?: number
  reason?: string
}

export class PhoneFaults {
  private readonly instructions = new Instructions<Occasion, PhoneFault>()

  /** 407 asks for the password; the request is taken once the app has proved to know it. */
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
