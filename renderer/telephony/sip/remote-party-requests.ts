// The requests that the remote party may send during a call: to hold it, to change its audio, to end it and to report
// the progress of a transfer. The SIP library handles these. This object rejects what the library would accept beyond
// them.
import type { SessionDelegate } from 'sip.js'

const DECLINE = 603

export const unwantedSipRequestHandlers: SessionDelegate = {
  /** A request to call another party. The call would not be listed, and the user would be muted in it. */
  onRefer: referral => void referral.reject({ statusCode: DECLINE }),
}
