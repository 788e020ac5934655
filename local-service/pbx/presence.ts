// Reports the presence of extensions and parking lots to the subscribed apps (RFC 4235, reduced to free, ringing and
// busy).
import { Dialog, PBX_CONTACT_HEADER } from './dialog'
import type { ReceivedSipRequest } from './sip-connection'
import { getHeader } from './sip-message'

/** The state of a dialog: ringing or connected. */
export type ActiveDialogState = 'early' | 'confirmed'

/**
 * Kept as a string because it goes into headers unchanged. It applies if `Expires` is missing or
 * empty.
 */
const DEFAULT_SECONDS = '3600'

interface Subscription {
  dialog: Dialog
  seconds: string
}

/**
 * Keeps the state of each call by target and call id, and merges the calls of a target into one
 * state for its subscribers. `updateState` pushes changes, while `subscribe` and each renewal send
 * the current state at once.
 */
export class Presence {
  private readonly dialogs = new Map<string, Map<string, ActiveDialogState>>()
  private readonly subscriptions = new Map<string, Set<Subscription>>()

  /** Updates the state of one call of the target. Without a state, the call has ended. */
  updateState(target: string, callId: string, state: ActiveDialogState | undefined): void {
    // Must be read before the map changes, or there would be nothing to compare with below.
    const previousState = this.getState(target)
    const calls = this.dialogs.get(target) ?? new Map<string, ActiveDialogState>()
    this.dialogs.set(target, calls)
    if (state) calls.set(callId, state)
    else calls.delete(callId)
    // Subscribers hear only of changes to the merged state. If one call is `confirmed` and a
    // second starts as `early`, the result stays `confirmed` and nothing is sent.
    if (this.getState(target) === previousState) return
    for (const subscription of this.subscriptions.get(target) ?? []) this.notify(target, subscription)
  }

  subscribe(request: ReceivedSipRequest, target: string): void {
    // The renewal handler refers to `subscription` while it is being created, so it must not run
    // before this statement is done.
    const subscription: Subscription = {
      dialog: Dialog.createFromRequest(request, renewal =>
        this.renewSubscription(renewal, target, subscription),
      ),
      seconds: '',
    }
    const targetSubscriptions = this.subscriptions.get(target) ?? new Set()
    this.subscriptions.set(target, targetSubscriptions.add(subscription))
    // A closed connection ends its subscriptions without a final NOTIFY.
    request.connection.closed.addEventListener('abort', () => {
      targetSubscriptions.delete(subscription)
      subscription.dialog.end()
    })
    // The first request is handled like a renewal, which replaces the empty `seconds` before the
    // first NOTIFY.
    this.renewSubscription(request, target, subscription)
  }

  private renewSubscription(request: ReceivedSipRequest, target: string, subscription: Subscription): void {
    subscription.seconds = getHeader(request.message, 'Expires') || DEFAULT_SECONDS
    request.respond(200, { headers: [['Expires', subscription.seconds], PBX_CONTACT_HEADER] })
    this.notify(target, subscription)
    // With `Expires: 0`, the app still gets its response and a last NOTIFY marked `terminated`, so
    // the dialog may end only after both.
    if (subscription.seconds !== '0') return
    this.subscriptions.get(target)?.delete(subscription)
    subscription.dialog.end()
  }

  private notify(target: string, { dialog, seconds }: Subscription): void {
    const state = seconds === '0' ? 'terminated;reason=timeout' : `active;expires=${seconds}`
    void dialog.send(
      'NOTIFY',
      [
        ['Event', 'dialog'],
        ['Subscription-State', state],
        ['Content-Type', 'application/dialog-info+xml'],
      ],
      `<?xml version="1.0"?>
<dialog-info xmlns="urn:ietf:params:xml:ns:dialog-info" version="${dialog.state.sequence}" state="full" entity="${target}">
  <dialog id="1"><state>${this.getState(target)}</state></dialog>
</dialog-info>`,
    )
  }

  /**
   * A connected call outranks ringing ones: `early` and `confirmed` give `confirmed`. A target
   * without calls, even an unknown one, is `terminated`.
   */
  private getState(target: string): ActiveDialogState | 'terminated' {
    const states = [...(this.dialogs.get(target)?.values() ?? [])]
    return states.find(state => state === 'confirmed') ?? states[0] ?? 'terminated'
  }
}
