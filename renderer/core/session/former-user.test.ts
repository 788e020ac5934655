import { getDefaultStore } from 'jotai'
import { expect, it, vi } from 'vitest'
import { Logger } from '@/core/logging/logger'
import { setAppSessionJwts } from './auth-state'
import { checkStartupToken } from './startup-token'
import { userSessionDataAtom } from './user-session-record'

const CALLER_ID = 'lastUsedOutboundPhoneNumber'

it.each([
  ['nothing of another user', '13', {}, null],
  ['everything for the same user', '12', { pbxId: 7, sessionUser: { id: '12' } }, '{"id":3}'],
])('starts with %s whose session had ended by itself', (_what, id, session, callerId) => {
  vi.spyOn(Logger.prototype, 'warn').mockImplementation(() => {})
  const store = getDefaultStore()
  store.set(userSessionDataAtom, { pbxId: 7, sessionUser: { id: '12' } })
  localStorage.setItem(CALLER_ID, '{"id":3}')
  setAppSessionJwts({ access_token: `x.${btoa(JSON.stringify({ id }))}.x`, refresh_token: 'r' })
  // Also before anything is removed: another window may have signed the user in.
  expect(store.get(userSessionDataAtom)).toEqual(session)
  checkStartupToken()
  expect([store.get(userSessionDataAtom), localStorage.getItem(CALLER_ID)]).toEqual([session, callerId])
})
