// Sends requests within a call. They are complete when the remote party accepts them, not when they were sent.
import { type Notification, RequestPendingError, type SessionReferOptions } from 'sip.js'
import { wait, withDeadline } from './timing'

type RequestDelegate = NonNullable<SessionReferOptions['requestDelegate']>

const RESPONSE_TIMEOUT_MS = 35_000
/**
 * How long to wait for the result of a transfer. A busy phone is reported quickly, but it may take long until a call is
 * answered.
 */
const TRANSFER_REPORT_MS = 3_000
const UNKNOWN_CALL = 481
export const REQUEST_PENDING = 491

class RejectedError extends Error {
  constructor(
    readonly statusCode: number | undefined,
    reason: string | undefined,
  ) {
    super(`Rejected: ${statusCode} ${reason}`)
  }
}

/** Returns whether the request failed because another change of the call is pending, on either side. */
export function isRequestPendingError(error: unknown): boolean {
  return (
    error instanceof RequestPendingError ||
    (error instanceof RejectedError && error.statusCode === REQUEST_PENDING)
  )
}

/** Returns whether the PBX doesn't know the call, because it has ended the call or was restarted. */
export function isUnknownCallError(error: unknown): boolean {
  return error instanceof RejectedError && error.statusCode === UNKNOWN_CALL
}

/** Sends a request. Rejects if the remote party rejects it or doesn't respond, or if the call ends first. */
export async function sendInDialogRequest(
  callEnd: Promise<void>,
  send: (delegate: RequestDelegate) => Promise<unknown>,
): Promise<void> {
  const response = new Promise<void>((resolve, reject) => {
    const onReject: RequestDelegate['onReject'] = ({ message }) =>
      reject(new RejectedError(message.statusCode, message.reasonPhrase))
    send({ onAccept: () => resolve(), onReject, onRedirect: onReject }).catch(reject)
  })
  const end = callEnd.then(() => {
    throw new Error('The call has ended.')
  })
  await withDeadline(Promise.race([response, end]), RESPONSE_TIMEOUT_MS)
}

/** Receives the result of a transfer that the PBX has accepted. */
export class TransferResultListener {
  #handleStatus: (status: number) => void = () => {}
  readonly #outcome = new Promise<void>((resolve, reject) => {
    this.#handleStatus = status => {
      if (status >= 300) reject(new RejectedError(status, 'at the other phone'))
      else if (status >= 200) resolve()
    }
  })

  constructor() {
    // The result may arrive before `waitForOutcome` is called.
    this.#outcome.catch(() => {})
  }

  /** Each notification contains the status line of the latest response, such as `SIP/2.0 486 Busy Here`. */
  readonly onNotify = (notification: Notification): void => {
    void notification.accept()
    this.#handleStatus(Number(/^SIP\/2\.0 (\d{3})/.exec(notification.request.body)?.[1]))
  }

  /**
   * Rejects if the transfer has failed. The call then continues. Without a result, it resolves after a few seconds, and
   * calls `onLateFailure` if the transfer fails afterwards.
   */
  async waitForOutcome(callEnd: Promise<void>, onLateFailure: () => void): Promise<void> {
    await Promise.race([this.#outcome, callEnd, wait(TRANSFER_REPORT_MS)])
    this.#outcome.catch(onLateFailure)
  }
}
