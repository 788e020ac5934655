/*
 * Checks which kind of error a failed sign-in becomes, and which address of a notice is offered as
 * a link.
 */
import { expect, it } from 'vitest'
import { classifyLoginError, getLoginNoticeActionUrl } from './login-error'

// A reset code counts as a notice only with a message that isn't empty. Otherwise the status
// decides: 403 is a rejection, while 0, 429 and 503 mean unavailable.
it.each([
  [401, { code: 'invalid_credentials', message: 'No active account.' }, 'rejected'],
  [400, null, 'rejected'],
  [403, { code: 'password_reset_required', message: '' }, 'rejected'],
  [403, { code: 'password_reset_required' }, 'rejected'],
  [403, { code: 'password_reset_required', message: 'Choose a new one.' }, 'notice'],
  [0, null, 'unavailable'],
  [429, { detail: 'Slow down.' }, 'unavailable'],
  [503, '<html></html>', 'unavailable'],
])('classifies %i with %o as %s', (status, data, kind) => {
  expect(classifyLoginError({ ok: false, status, data, problem: 'CLIENT_ERROR' }).kind).toBe(kind)
})

// `action_url` comes first, but an address that isn't a web address is skipped in favor of the
// support form. A relative path is no link either.
it.each([
  [{ action_url: 'https://a.example/x', support_form_url: 'https://b.example' }, 'https://a.example/x'],
  [{ support_form_url: 'http://b.example/form' }, 'http://b.example/form'],
  [{ action_url: 'javascript:alert(1)', support_form_url: 'https://b.example' }, 'https://b.example'],
  [{ action_url: 'vururarevod://bundle' }, undefined],
  [{ action_url: '/reset' }, undefined],
  [{}, undefined],
])('finds in %o the link %s', (notice, link) => {
  expect(getLoginNoticeActionUrl(notice)).toBe(link)
})
