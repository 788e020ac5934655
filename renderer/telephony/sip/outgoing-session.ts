import { type Core, Inviter, SessionState } from 'sip.js'

/**
 * The SIP session of an outgoing call. The remote party may hang up while the browser still applies its answer. The
 * library would ignore this, and the call could then neither be heard nor ended.
 */
export class OutgoingSession extends Inviter {
  protected override onByeRequest(bye: Core.IncomingByeRequest): void {
    const handleBye = () => super.onByeRequest(bye)
    if (this.state === SessionState.Establishing) this.stateChange.addListener(handleBye, { once: true })
    else handleBye()
  }
}
