// What the other side may ask of a call: to hold it, to change its sound and to end it. It may also tell how a
// transfer goes. The SIP library sees to these; whatever it would do beyond them is refused here.
import type { SessionDelegate } from 'sip.js'

const DECLINE = 603

export const remoteRequestRules: SessionDelegate = {
  /** To call somebody. Nobody would see that call, and whoever is reached would hear a user who is muted. */
  onRefer: referral => void referral.reject({ statusCode: DECLINE }),
}
