/*
 * Checks that secrets are hidden in a nested event, which is serialized, cleaned as a single text
 * and parsed again.
 */
import { expect, it } from 'vitest'
import { hideSecretsIn } from './hidden-secrets'

it('hides what opens something by itself, wherever it stands', () => {
  const event = {
    transaction: '/reset-password/MQ/c0ffee',
    request: { url: 'https://app.vantri.example/secure-fax/c0ffee?page=2' },
    message: 'GET /v1/secure-faxes/c0ffee/ and wss://x?token=c0ffee&pbxScope=7',
    path: '/faxes/7',
  }
  // The slash after `c0ffee` goes too, since a secret path ends only at a space, a quote, `?`,
  // `#`, `&` or a backslash.
  expect(hideSecretsIn(event)).toEqual({
    transaction: '/reset-password/[Filtered]',
    request: { url: 'https://app.vantri.example/secure-fax/[Filtered]?page=2' },
    message: 'GET /v1/secure-faxes/[Filtered] and wss://x?token=[Filtered]&pbxScope=7',
    path: '/faxes/7',
  })
})
