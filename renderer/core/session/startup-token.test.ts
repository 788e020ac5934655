import { expect, it, vi } from 'vitest'
import { getAuthState, setAppSessionJwts } from './auth-state'
import { checkStartupToken } from './startup-token'

const createToken = (exp: number) => `header.${btoa(JSON.stringify({ exp }))}.signature`
const EXPIRED = createToken(1)
const VALID = createToken(Date.now())

it.each([
  ['no token', undefined, false, false],
  ['a valid token', { access_token: VALID, refresh_token: '' }, true, true],
  ['an expired token with a refresh token', { access_token: EXPIRED, refresh_token: 'refresh' }, true, true],
  ['an expired token without a refresh token', { access_token: EXPIRED, refresh_token: '' }, false, false],
])('starts with %s', (_what, jwts, mayBeUsable, isStored) => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  setAppSessionJwts(jwts)
  expect(checkStartupToken()).toBe(mayBeUsable)
  expect(Boolean(getAuthState().appSessionJwts)).toBe(isStored)
  expect(localStorage.getItem('authData')?.includes('access_token')).toBe(isStored)
})
