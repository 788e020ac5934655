/*
 * Checks the two kinds of redaction separately: secrets in URLs, which are recognized by the path
 * or parameter before them, and phone numbers, which are recognized by their digits alone.
 */
import { expect, it } from 'vitest'
import { maskDigitRuns, redactUrlSecretsInObject } from './private-data'

it('hides tokens, signatures and phone numbers in all URLs of an event', () => {
  const event = {
    transaction: '/reset-password/MQ/c0ffee',
    request: { url: 'https://app.vantri.example/secure-fax/c0ffee?page=2' },
    message: 'GET /v1/secure-faxes/c0ffee/ and wss://x?token=c0ffee&pbxScope=7',
    path: '/faxes/7',
    file: 'https://files.example/calls.csv?expires=7&X-Amz-Signature=c0ffee',
    caller: '/web-phone?number=%2B15551234567&autoDial=1',
    return: '/login?returnUrl=%2Freset-password%2FMQ%2Fc0ffee&passwordReset=1',
    nested: '/select-pbx?returnUrl=%2Fopen%3Fto%3D%252Fweb-phone%253Fnumber%253D5551234567',
  }
  // In `nested`, the inner URL is encoded twice, so `=` appears as `%253D`. The patterns accept
  // any number of `25` after the percent sign.
  expect(redactUrlSecretsInObject(event)).toEqual({
    transaction: '/reset-password/[Filtered]',
    request: { url: 'https://app.vantri.example/secure-fax/[Filtered]?page=2' },
    message: 'GET /v1/secure-faxes/[Filtered] and wss://x?token=[Filtered]&pbxScope=7',
    path: '/faxes/7',
    file: 'https://files.example/calls.csv?expires=7&X-Amz-Signature=[Filtered]',
    caller: '/web-phone?number=[Filtered]&autoDial=1',
    return: '/login?returnUrl=%2Freset-password%2F[Filtered]&passwordReset=1',
    nested: '/select-pbx?returnUrl=%2Fopen%3Fto%3D%252Fweb-phone%253Fnumber%253D[Filtered]',
  })
})

// The date has 8 digits and the address 11, so both would pass the minimum of 7 and stay only
// because of their form. In `2026-01-02 5551234567`, one match spans both numbers and is split at
// the space, so the date is kept and the rest is masked.
it.each([
  ['call +1 (555) 123-4567 now', 'call [digits] now'],
  ['from 5551234567, to 555.123.4567', 'from [digits], to [digits]'],
  ['2026-01-02 from 192.168.10.254', '2026-01-02 from 192.168.10.254'],
  ['on 2026-01-02 5551234567 called', 'on 2026-01-02 [digits] called'],
  ['reference 12345', 'reference 12345'],
])('masks %s', (text, masked) => {
  expect(maskDigitRuns(text)).toBe(masked)
})
