import { expect, it, vi } from 'vitest'
import { removeCall, upsertCall } from '../calls/call-list'
import { followSession } from './session-events'

it('puts a caller in another tab on hold once a number that was called answers', async () => {
  const held = [{ name: 'vantri-call other-tab b open' }]
  vi.stubGlobal('navigator', { locks: { query: async () => ({ held }), request: async () => {} } })
  const postMessage = vi.spyOn(BroadcastChannel.prototype, 'postMessage')
  const call = { callUuid: 'a', direction: 'outbound', callSource: 'softphone' } as const
  const rest = { number: '1', name: null, startTime: null, isOnHold: false, isMuted: false } as const
  upsertCall({ ...call, ...rest, status: 'RINGING' })
  followSession(Object.assign(Object.create(null), call), 'Established')
  await vi.waitFor(() => expect(postMessage).toHaveBeenCalledWith({ hold: { except: ['a'] } }))
  removeCall('a')
  postMessage.mockRestore()
  vi.unstubAllGlobals()
})
