/*
 * Drives the password reset pages through the real route table in a memory router, while the
 * module that sends the requests is mocked. Each test sets the outcome that a service reports,
 * then checks the texts on the page, the arguments sent or the tracked events. openPage renders an
 * address, submitPassword fills in and sends the form for a new password, and small getters read
 * alerts and rules from the DOM. The tests share one query client.
 */
import { QueryClientProvider } from '@tanstack/react-query'
import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { beforeEach, expect, it, vi } from 'vitest'
import { type FeatureFlagSource, setFeatureFlagSource } from '@/core/analytics/feature-flags'
import * as tracker from '@/core/analytics/tracker'
import { queryClient } from '@/core/cache/query-client'
import { routeTable } from '../routes/route-table'
import type { FailedPasswordResetOutcome, PasswordResetOutcome } from './reset-outcome'
import * as requests from './reset-requests'

// Replaces the functions of the module by mocks that return undefined until a test gives them a
// result. The dynamic import in the forgot-password page gets the same mocks.
vi.mock('./reset-requests')
// Other requests of the app get an empty response with status 200 and don't reach the network.
vi.stubGlobal('fetch', async () => new Response())

/**
 * Spying on the prototype records calls whichever module holds the tracker instance.
 */
const track = vi.spyOn(tracker.AnalyticsTracker.prototype, 'track')
/**
 * Has 19 characters, not only digits and no outer spaces, so it meets all rules once both fields
 * contain it.
 */
const GOOD_PASSWORD = 'a-long-new-password'

// Clears the recorded calls but not the implementations, so a resolved value stays in force for
// later tests until they set another.
beforeEach(() => vi.clearAllMocks())

const createFailure = (
  reasonCode: FailedPasswordResetOutcome['reasonCode'],
  details: object = {},
): FailedPasswordResetOutcome => ({
  kind: 'failed',
  reasonCode,
  ...details,
})

function openPage(address: string) {
  const router = createMemoryRouter(routeTable, { initialEntries: [address] })
  render(
    <QueryClientProvider client={queryClient}>
      <RouterProvider router={router} />
    </QueryClientProvider>,
  )
  // Returns a function and not the address itself, so that a test can read where the router is
  // after later navigation.
  return () => router.state.location.pathname + router.state.location.search
}

/**
 * Gives an empty list if there is no alert, whereas getRuleTexts throws if there are no list
 * items.
 */
const getAlerts = () => screen.queryAllByRole('alert').map(alert => alert.textContent)
const getRuleTexts = () => screen.getAllByRole('listitem').map(line => line.textContent)

async function enterPassword(password: string) {
  // Only the first lookup waits for the page; the second field is rendered together with the
  // first.
  const fields = [await screen.findByLabelText('New password'), screen.getByLabelText('Confirm new password')]
  // Sets the whole text with one change event per field, replacing what an earlier call entered.
  for (const field of fields) fireEvent.change(field, { target: { value: password } })
}

async function submitPassword() {
  await enterPassword(GOOD_PASSWORD)
  await userEvent.type(screen.getByLabelText('New password'), '{Enter}')
}

it('requests a link from the service that the flag selects, and does not reveal who has an account', async () => {
  const send = vi.mocked(requests.sendPasswordResetRequest)
  // The first request is throttled and later ones succeed, so one page goes through both results.
  send
    .mockResolvedValueOnce(createFailure('throttled', { status: 429 }))
    .mockResolvedValue({ kind: 'requested' })
  openPage('/forgot-password')
  const email = await screen.findByRole('textbox', { name: 'Email address' })
  // Spaces alone are trimmed to an empty login, so Enter must not send anything.
  await userEvent.type(email, '  {Enter}')
  expect(send).not.toHaveBeenCalled()
  await userEvent.type(email, 'Anna@Practice.example {Enter}')
  expect(send).toHaveBeenCalledWith('anna@practice.example', false)
  // The flag is off in this test, so even a throttled request shows the generic text.
  expect(getAlerts()).toEqual(['Something went wrong. Please try again.'])

  // The field still holds the address, so Enter alone sends it again and gets the second outcome.
  await userEvent.type(email, '{Enter}')
  expect((await screen.findByRole('status')).textContent).toContain('If an account exists for that email')
  // Compares the complete list of calls, so an additional event would fail the test too.
  expect(track.mock.calls).toEqual([
    ['password_reset_failed', { stage: 'request', reasonCode: 'throttled', status: 429 }],
    ['password_reset_requested'],
  ])
})

it('shows that there were too many requests if the gateway says so', async () => {
  const source: FeatureFlagSource = {
    onFeatureFlags: callback => {
      // Calls back during the subscription, so the test has no later event to wait for.
      callback([], {})
      return () => {}
    },
    // Enables whichever flag is asked for, including the one that selects the gateway.
    getFeatureFlagResult: () => ({ enabled: true }),
    reloadFeatureFlags: () => {},
  }
  setFeatureFlagSource(source)
  vi.mocked(requests.sendPasswordResetRequest).mockResolvedValue(createFailure('throttled'))
  openPage('/forgot-password')
  await userEvent.type(await screen.findByRole('textbox', { name: 'Email address' }), 'anna{Enter}')
  expect(requests.sendPasswordResetRequest).toHaveBeenCalledWith('anna', true)
  expect(getAlerts()).toEqual(['Too many requests. Please try again later.'])
  // The source outlives this test, so it is removed again; otherwise the flag would stay on for
  // the next tests.
  setFeatureFlagSource(undefined)
})

it('shows which rules a password meets, and sends only one that meets all', async () => {
  openPage('/reset-password/NA/t1')
  const password = await screen.findByLabelText('New password')
  const rules = [
    'At least 15 characters',
    'No leading or trailing spaces',
    'Cannot be entirely numeric',
    'Passwords match',
  ]
  // Removes the text expected at each position, leaving the mark: '• At least 15 characters'
  // becomes '•'. A rule in the wrong place keeps its text and fails the comparison.
  const getMarks = () => getRuleTexts().map((line, index) => line?.replace(` ${rules[index]}`, ''))
  // With empty fields only the rule about spaces is met, since '' equals its trimmed self.
  expect(getMarks()).toEqual(['•', '✓', '•', '•'])
  // The rows are 15 letters, 15 digits, 14 letters with a space, and 14 letters. The space counts
  // towards the length, so the third row fails only the rule about spaces.
  for (const [text, expected] of [
    ['abcdefghijklmno', '✓✓✓✓'],
    ['123456789012345', '✓✓•✓'],
    ['abcdefghijklmn ', '✓•✓✓'],
    ['abcdefghijklmn', '•✓✓✓'],
  ] as const) {
    await enterPassword(text)
    expect(getMarks().join('')).toBe(expected)
  }
  // The fields still hold the 14 letters of the last row, so neither Enter nor a click may send
  // them.
  await userEvent.type(password, '{Enter}')
  await userEvent.click(screen.getByRole('button', { name: 'Reset password' }))
  expect(requests.submitNewPasswordToLegacyApi).not.toHaveBeenCalled()
})

it.each<[string, FailedPasswordResetOutcome, string[]]>([
  [
    'of the rules',
    createFailure('validation', { fieldErrors: ['Too short.', 'Too common.'] }),
    ['Too short.', 'Too common.'],
  ],
  ['of something else', createFailure('non_field', { generalError: 'Not now. Later.' }), ['Not now. Later.']],
  ['it is broken', createFailure('unknown', { status: 500 }), ['Something went wrong. Please try again.']],
  ['the link is old', createFailure('token_invalid'), ['This link is invalid or has expired.']],
])('shows the error if the legacy service fails because %s', async (_why, outcome, expected) => {
  vi.mocked(requests.submitNewPasswordToLegacyApi).mockResolvedValue(outcome)
  openPage('/reset-password/NA/t1')
  await submitPassword()
  // The first two arguments are the last two segments of the address.
  expect(requests.submitNewPasswordToLegacyApi).toHaveBeenCalledWith('NA', 't1', GOOD_PASSWORD)
  expect(getAlerts()).toEqual(expected)
})

it.each<[string, PasswordResetOutcome, string[]]>([
  [
    'rejects the password',
    createFailure('validation', { fieldErrors: [" PASSWORD can't start or end with a space"] }),
    ["Your password doesn't meet the requirements.", 'No leading or trailing spaces'],
  ],
  [
    'rejects the password in general',
    createFailure('validation', { fieldErrors: ['Password does not meet the requirements.'] }),
    ["Your password doesn't meet the requirements."],
  ],
  [
    'gets too many requests',
    createFailure('throttled'),
    ['Too many attempts. Please wait a moment and try again.'],
  ],
  ['rejects the link', createFailure('token_invalid'), ['This link is invalid or has expired.']],
])(
  'accepts a password although checking the link failed, and shows when the gateway %s',
  async (_what, outcome, expected) => {
    // A failed check that doesn't refuse the token leaves the form usable, with a generic error
    // above it.
    vi.mocked(requests.validateResetToken).mockResolvedValue(createFailure('network'))
    vi.mocked(requests.submitNewPasswordToGateway).mockResolvedValue(outcome)
    openPage('/reset-password/token/t2')
    // Waits for the error of the link check first, because sending a password replaces it.
    expect((await screen.findByRole('alert')).textContent).toBe('Something went wrong. Please try again.')
    await submitPassword()
    expect(requests.submitNewPasswordToGateway).toHaveBeenCalledWith('t2', GOOD_PASSWORD)
    // The exact list also shows that the error of the link check is gone after sending.
    expect(getAlerts()).toEqual(expected)
  },
)

it('opens the sign-in page after a reset, with a message for a moment', async () => {
  vi.mocked(requests.validateResetToken).mockResolvedValue({ kind: 'valid' })
  vi.mocked(requests.submitNewPasswordToGateway).mockResolvedValue({ kind: 'completed' })
  const getPath = openPage('/reset-password/token/t3')
  await submitPassword()
  expect(await screen.findByText('Password updated — please sign in')).toBeDefined()
  // Polls the path, so the test doesn't depend on whether the message or the navigation comes
  // first.
  await expect.poll(getPath).toBe('/login')
  expect(track.mock.lastCall).toEqual(['password_reset_completed'])
  // Waits up to 3 seconds for the message to go away by itself, longer than a poll does by
  // default.
  await expect.poll(() => screen.queryByText(/Password updated/), { timeout: 3000 }).toBeNull()
})
