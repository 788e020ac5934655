// Requests within a call: they count as done when the other side agrees, not when they have left.
import { type Notification, RequestPendingError, type SessionReferOptions } from 'sip.js'
import { wait, withDeadline } from './timing'

type RequestDelegate = NonNullable<SessionReferOptions['requestDelegate']>

const ANSWER_TIMEOUT_MS = 35_000
/** Whether the other phone is busy shows at once; whether somebody answers it may take long. */
const TRANSFER_REPORT_MS = 3_000
const UNKNOWN_CALL = 481
const REQUEST_PENDING = 491

class RefusedError extends Error {
  constructor(
    readonly statusCode: number | undefined,
    reason: string | undefined,
  ) {
    super(`Refused: ${statusCode} ${reason}`)
  }
}

/** Another change of the call is under way, here or on the other side. */
export function isRequestPending(error: unknown): boolean {
  return (
    error instanceof RequestPendingError ||
    (error instanceof RefusedError && error.statusCode === REQUEST_PENDING)
  )
}

/** The PBX has ended it, or was started anew. */
export function isCallUnknown(error: unknown): boolean {
  return error instanceof RefusedError && error.statusCode === UNKNOWN_CALL
}

/** Fails when the other side refuses or keeps silent, or when the call ends before it has answered. */
export async function askInCall(
  callEnd: Promise<void>,
  send: (delegate: RequestDelegate) => Promise<unknown>,
): Promise<void> {
  const answer = new Promise<void>((resolve, reject) => {
    const onReject: RequestDelegate['onReject'] = ({ message }) =>
      reject(new RefusedError(message.statusCode, message.reasonPhrase))
    send({ onAccept: () => resolve(), onReject, onRedirect: onReject }).catch(reject)
  })
  const end = callEnd.then(() => {
    throw new Error('The call has ended.')
  })
  await withDeadline(Promise.race([answer, end]), ANSWER_TIMEOUT_MS)
}

/** What the PBX tells of a transfer after it has agreed to try. */
export class TransferReport {
  #take: (status: number) => void = () => {}
  readonly #outcome = new Promise<void>((resolve, reject) => {
    this.#take = status => {
      if (status >= 300) reject(new RefusedError(status, 'at the other phone'))
      else if (status >= 200) resolve()
    }
  })

  constructor() {
    // It may come while nobody waits for it any more.
    this.#outcome.catch(() => {})
  }

  /** Each notice brings the status line of the latest answer: `SIP/2.0 486 Busy Here`. */
  readonly onNotify = (notification: Notification): void => {
    void notification.accept()
    this.#take(Number(/^SIP\/2\.0 (\d{3})/.exec(notification.request.body)?.[1]))
  }

  /** Fails when nobody could be reached; the call then goes on. */
  async waitForOutcome(callEnd: Promise<void>): Promise<void> {
    await Promise.race([this.#outcome, callEnd, wait(TRANSFER_REPORT_MS)])
  }
}
