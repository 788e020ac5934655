import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { MemoryRouter } from 'react-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { getAuthState, setAppSessionJwts } from '@/core/session/auth-state'
import { getLegacyApiClient } from '@/core/session/service-client'
import '@/core/texts/app-i18n'
import { LoginPrompt } from './login-prompt'

const loginByEmail = vi.spyOn(getLegacyApiClient(), 'loginByEmail')
const onLoginSuccess = vi.fn()
const refuse = (status: number, data: unknown = null) =>
  loginByEmail.mockResolvedValue({ ok: false, status, data, problem: 'CLIENT_ERROR' })

beforeEach(() => {
  vi.clearAllMocks()
  render(
    <QueryClientProvider client={new QueryClient()}>
      <MemoryRouter>
        <LoginPrompt onLoginSuccess={onLoginSuccess} />
      </MemoryRouter>
    </QueryClientProvider>,
  )
})

afterEach(() => {
  setAppSessionJwts(undefined)
})

const username = () => screen.getByRole<HTMLInputElement>('textbox', { name: 'email / username' })
const password = () => screen.getByLabelText<HTMLInputElement>('password')
const alerts = () => screen.queryAllByRole('alert').map(alert => alert.textContent)

it('shows the errors of each field, and focuses the first one', async () => {
  const user = userEvent.setup()
  await user.type(password(), '{Enter}')
  expect(alerts()).toEqual(['Please enter username', 'Please enter a password'])
  expect(document.activeElement).toBe(username())
  expect(username().getAttribute('aria-describedby')).toBe('username-error')

  await user.type(username(), 'anna@practice{Enter}{Enter}')
  expect(alerts()).toEqual(['Please enter a password'])
  await user.type(password(), 'open-sesame{Enter}')
  expect(alerts()).toEqual(['Invalid email address!'])
  expect(loginByEmail).not.toHaveBeenCalled()
})

it('keeps the credentials after a failure, and sends them again', async () => {
  const user = userEvent.setup()
  refuse(401)
  await user.type(username(), 'anna{Enter}')
  await user.type(password(), 'wrong{Enter}')
  await waitFor(() => expect(alerts()).toEqual([expect.stringContaining('Invalid username or password')]))
  expect([username().value, password().value]).toEqual(['anna', 'wrong'])

  refuse(503)
  await user.click(screen.getByRole('button', { name: 'Log In' }))
  await waitFor(() => expect(alerts()).toEqual(['Something went wrong. Please try again.']))
  expect(loginByEmail).toHaveBeenCalledTimes(2)

  loginByEmail.mockResolvedValue({
    ok: true,
    status: 200,
    data: { access: 'a', refresh: 'r' },
    headers: {},
  })
  await user.type(password(), '{Enter}')
  await waitFor(() => expect(onLoginSuccess).toHaveBeenCalledOnce())
  expect(getAuthState().appSessionJwts).toEqual({ access_token: 'a', refresh_token: 'r' })
})

it('sends one attempt at a time', async () => {
  const user = userEvent.setup()
  loginByEmail.mockReturnValue(new Promise(() => {}))
  await user.type(username(), 'anna')
  await user.type(password(), 'open-sesame{Enter}{Enter}')
  await user.click(screen.getByRole('button', { name: 'Log In' }))
  expect(loginByEmail).toHaveBeenCalledOnce()
})

it('shows a notice in place of the form, and an empty form after it', async () => {
  const user = userEvent.setup()
  refuse(403, {
    code: 'password_reset_required',
    message: 'Choose a new one.',
    action_url: 'https://a.example',
  })
  await user.type(username(), 'anna')
  await user.type(password(), 'old{Enter}')
  const notice = await screen.findByRole('status')
  expect(notice.textContent).toBe('Choose a new one.Open support formBack to login')
  expect(document.activeElement).toBe(notice)
  await user.click(screen.getByRole('button', { name: 'Back to login' }))
  expect([username().value, password().value, alerts()]).toEqual(['', '', []])
  expect(document.activeElement).toBe(username())
})

it('sends the values that the browser has filled in', async () => {
  loginByEmail.mockReturnValue(new Promise(() => {}))
  const fields = [username(), password()]
  for (const field of fields) vi.spyOn(field, 'matches').mockReturnValue(true)
  const button = screen.getByRole('button', { name: 'Log In' })
  expect(button.getAttribute('aria-disabled')).toBe('true')
  await waitFor(() => expect(button.getAttribute('aria-disabled')).toBeNull())
  // Browsers set the values only when the user acts, and without an event.
  const write = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set
  for (const field of fields) write?.call(field, 'anna')
  await userEvent.click(button)
  expect(loginByEmail).toHaveBeenCalledWith({ username: 'anna', password: 'anna' })
})
