/*
 * Runs the phone's start-up with a fake connection, which hands its replacement callback to the
 * tests and shares one reconnect spy. The tests act through the phone actions and the call list,
 * then look at reconnects, remaining calls and toasts. Each test stops its phone, because the
 * phone's subscriptions are on a shared store.
 */
import { expect, it, vi } from 'vitest'
import { appToaster } from '@/core/announcements/toasts'
import { getApiFamilies } from '@/core/session/use-api'
import { getCalls, upsertCall } from '../calls/call-list'
import { startPhone } from './phone'
import { phoneActions } from './phone-actions'

const reconnect = vi.hoisted(() => vi.fn())
let replaceClient = () => {}
vi.mock('./phone-connection', () => ({
  PhoneConnection: class {
    constructor({ onReplaced }: { onReplaced: () => void }) {
      replaceClient = onReplaced
    }
    reconnect = reconnect
    close = () => {}
  },
}))

it('reconnects on request, even after a request while there was no phone', () => {
  phoneActions.resetConnection()
  const stop = startPhone({ api: getApiFamilies(), extensionId: 1, audioElementId: 'callAudio' })
  phoneActions.resetConnection()
  // Counts as a second request only because the phone sets the flag back to false after handling
  // the first.
  phoneActions.resetConnection()
  expect(reconnect).toHaveBeenCalledTimes(2)
  stop()
})

it('shows an error for an unanswered outbound call when its client is replaced', () => {
  const createToast = vi.spyOn(appToaster, 'create')
  const stop = startPhone({ api: getApiFamilies(), extensionId: 1, audioElementId: 'callAudio' })
  const call = { status: 'RINGING', name: null, startTime: null, isOnHold: false, isMuted: false } as const
  upsertCall({ ...call, callUuid: 'a', number: '5550101001', callSource: 'softphone', direction: 'outbound' })
  // The inbound call must vanish too, but without a toast of its own.
  upsertCall({ ...call, callUuid: 'b', number: '5550101002', callSource: 'softphone', direction: 'inbound' })
  replaceClient()
  expect(getCalls().size).toBe(0)
  expect(createToast).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ title: 'Failed to establish call to (555) 010-1001.' }),
  )
  stop()
  createToast.mockRestore()
})
