import { getDefaultStore } from 'jotai'
import { expect, it, vi } from 'vitest'
import { Logger } from '@/core/logging/logger'
import { setAppSessionJwts } from './auth-state'
import { checkStartupToken } from './startup-token'
import { userSessionDataAtom } from './user-session-record'

const CALLER_ID = 'lastUsedOutboundPhoneNumber'

it.each([
  ['removes the data of the last user if another user signs in', '13', {}, null],
  [
    'keeps the data if the same user signs in again',
    '12',
    { pbxId: 7, sessionUser: { id: '12' } },
    '{"id":3}',
  ],
])('%s after the session expired', (_what, id, session, callerId) => {
  vi.spyOn(Logger.prototype, 'warn').mockImplementation(() => {})
  const store = getDefaultStore()
  store.set(userSessionDataAtom, { pbxId: 7, sessionUser: { id: '12' } })
  localStorage.setItem(CALLER_ID, '{"id":3}')
  setAppSessionJwts({ access_token: `x.${btoa(JSON.stringify({ id }))}.x`, refresh_token: 'r' })
  // The atom hides the data of the last user even before it is removed, because the sign-in may be in another window.
  expect(store.get(userSessionDataAtom)).toEqual(session)
  checkStartupToken()
  expect([store.get(userSessionDataAtom), localStorage.getItem(CALLER_ID)]).toEqual([session, callerId])
})
