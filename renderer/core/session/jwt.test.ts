import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { decodeJwtUser, getJwtExpiryMs, getJwtIssuedAtMs, isJwtExpired } from './jwt'

const NOW = Date.parse('2026-03-01T12:00:00Z')
const NOW_SECONDS = NOW / 1000

beforeEach(() => {
  vi.useFakeTimers({ now: NOW })
  vi.spyOn(console, 'error').mockImplementation(() => {})
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

function createToken(claims: unknown): string {
  return `header.${Buffer.from(JSON.stringify(claims)).toString('base64url')}.signature`
}

it.each([
  [
    'prefers the claims with the prefix "custom:"',
    { 'custom:user_id': '7', id: 8, username: 'anna' },
    { id: '7', username: 'anna' },
  ],
  ['uses the other claim if the preferred one is null', { 'custom:user_id': null, id: 8 }, { id: 8 }],
  [
    'decodes non-ASCII letters and the special characters of base64url',
    { 'custom:first_name': 'Zoë', last_name: 'Ångström ÿ??>', email: 'zoe@example.org' },
    { first_name: 'Zoë', last_name: 'Ångström ÿ??>', email: 'zoe@example.org' },
  ],
])('%s', (_what, claims, user) => {
  expect(decodeJwtUser(createToken(claims))).toEqual(user)
})

it.each([undefined, '', 'text', 'a.b.c', createToken(null)])('returns no user for the token %j', token => {
  expect(decodeJwtUser(token)).toBeUndefined()
})

it.each([
  ['a moment ago', createToken({ exp: NOW_SECONDS - 1 }), true, NOW - 1000],
  ['in a moment', createToken({ exp: NOW_SECONDS + 1 }), false, NOW + 1000],
  ['never', createToken({ exp: 'soon' }), false, null],
  ['unreadable', 'text without dots', true, null],
])('reads the expiry of a token: %s', (_when, token, isExpired, expiry) => {
  expect([isJwtExpired(token), getJwtExpiryMs(token)]).toEqual([isExpired, expiry])
})

it.each([
  [NOW_SECONDS, NOW],
  [NOW, null],
  [0, null],
  ['now', null],
])('accepts the issue time %j only if it is in seconds', (iat, issuedAt) => {
  expect(getJwtIssuedAtMs(createToken({ iat }))).toBe(issuedAt)
})
