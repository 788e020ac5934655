/*
 * Checks the rules for MAC addresses, transports, models and lines. The first two tables call pure
 * functions. The other tests go through the real queries or the hook, with a fake `get` that
 * answers with what `respond` returns at that moment. The cache is cleared before each test, so
 * that no earlier result is served instead of a request.
 */
import { act, renderHook } from '@testing-library/react'
import { beforeEach, expect, it } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { deviceModelsQuery, phoneLinesQuery } from './device-queries'
import { normalizeMacSearch } from './mac-address'
import { validateDeviceTransport } from './transport-rule'
import { useMacAddressCheck } from './use-mac-check'

/**
 * Has no default, so a test must assign it before its first request.
 */
let respond: (path: string) => object | Promise<object>
Object.assign(getLegacyApiClient().getHttpTransport(), { get: async (path: string) => respond(path) })
const okResponse = (data: unknown) => ({ ok: true, status: 200, data })

beforeEach(() => queryClient.clear())

// Separators are removed only from a complete address that uses one kind of them. Mixed
// separators, partial addresses and names stay as they were typed, and the case of the digits is
// kept.
it.each([
  [' 00:15:65:0a:0B:0c ', '0015650a0B0c'],
  ['00-15-65-0A-0B-0C', '0015650A0B0C'],
  ['00:15-65:0A:0B:0C', '00:15-65:0A:0B:0C'],
  ['00:15:65', '00:15:65'],
  ['Dr. Müller', 'Dr. Müller'],
])('searches for %s as %s', (input, expected) => {
  expect(normalizeMacSearch(input)).toBe(expected)
})

// An empty host or transport is a case of its own: TLS needs the primary host to be chosen
// explicitly, while an empty transport is refused only with the secondary host.
it.each([
  ['UDP', 'secondary', undefined],
  ['UDP', '', undefined],
  ['TLS', 'primary', undefined],
  ['', 'primary', undefined],
  ['', 'secondary', 'A compatible transport'],
  ['TCP', 'secondary', '(TCP) is not compatible with a secondary'],
  ['TLS', '', '(TLS) requires a primary'],
])('checks the transport "%s" with the host "%s"', (transport, host, expectedError) => {
  const message = validateDeviceTransport(transport, host)
  if (expectedError) expect(message).toContain(expectedError)
  else expect(message).toBeUndefined()
})

it('reads models and lines with all field names that the service uses', async () => {
  // The entry has no key count, so it is derived from 9 keys on each of 3 pages, which gives 27.
  const entry = { id: 1, name: 'Desk', device_manufacturer_id: 2, buttons_per_page: 9, pages: 3 }
  respond = () => okResponse({ results: [{ ...entry, supports_wifi_toggle: true }] })
  expect(await queryClient.fetchQuery(deviceModelsQuery())).toMatchObject([
    {
      manufacturer_id: 2,
      dss_key_count: 27,
      supports_wifi: true,
      sidecar_supported: false,
      supports_nat: true,
    },
  ])
  const line = { id: 1, number: '11', name: 'Desk' }
  // Both forms of zero mean inactive, but a line without `active` counts as active.
  respond = () =>
    okResponse([
      { ...line, active: '0' },
      { ...line, active: 0 },
      { ...line, id: 2, assigned_user: { id: '7' } },
      { ...line, id: 3, active: 1, assigned_user_id: null, assigned_user: 8 },
      { ...line, id: 4, active: true, assigned_user: null },
    ])
  const lines = await queryClient.fetchQuery(phoneLinesQuery(7))
  // The text '7' becomes a number, a null `assigned_user_id` falls back to `assigned_user`, and a
  // line without a user gets undefined rather than NaN.
  expect(lines.map(({ id, userId }) => [id, userId])).toEqual([
    [2, 7],
    [3, 8],
    [4, undefined],
  ])
})

it('uses only the latest check of a MAC address, and accepts the address if there is no response', async () => {
  const messages = { invalid: 'Invalid', alreadyInUse: 'In use' }
  const { result } = renderHook(() => useMacAddressCheck({ pbxId: 7, messages }))
  // Reads `result.current` at each call, so that it uses the hook's latest render.
  const check = (address: string) => act(() => result.current.check(address))
  // Array elements are evaluated in order, so the error is read after the check has finished. A
  // blank address passes without an error.
  expect([await check(' '), result.current.error]).toEqual([true, undefined])
  // One digit short of the twelve of a MAC address.
  expect([await check('0015650A0B0'), result.current.error]).toEqual([false, 'Invalid'])
  respond = () => ({ ok: false, status: 0, data: null, problem: 'NETWORK_ERROR' })
  expect([await check('0015650A0B0C'), result.current.error]).toEqual([true, undefined])

  let resolveFirstCheck = (_response: object) => {}
  // Leaves the first check unanswered until the second one has finished.
  respond = () =>
    new Promise<object>(resolve => {
      resolveFirstCheck = resolve
    })
  let firstCheck: Promise<boolean> | undefined
  // Not awaited, because the check can't finish yet and `isChecking` has to be observed meanwhile.
  act(() => {
    firstCheck = result.current.check('00:15:65:0A:0B:0C')
  })
  expect(result.current.isChecking).toBe(true)
  respond = () => okResponse({ error: false })
  await check('00:15:65:0A:0B:0D')
  // The late response still settles its own promise with false, but it must not put its error on
  // the newer address.
  await act(async () => {
    resolveFirstCheck(okResponse({ error: true, message: 'Already in use' }))
    expect(await firstCheck).toBe(false)
  })
  expect(result.current.error).toBeUndefined()

  // Without a message from the service, the text passed to the hook is shown.
  respond = () => okResponse({ error: true })
  expect([await check('0015650A0B0C'), result.current.error]).toEqual([false, 'In use'])
})
