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
const mockRejection = (status: number, data: unknown = null) =>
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

const getUsernameField = () => screen.getByRole<HTMLInputElement>('textbox', { name: 'email / username' })
const getPasswordField = () => screen.getByLabelText<HTMLInputElement>('password')
const getAlerts = () => screen.queryAllByRole('alert').map(alert => alert.textContent)

it('shows the errors of each field, and focuses the first one', async () => {
  const user = userEvent.setup()
  await user.type(getPasswordField(), '{Enter}')
  expect(getAlerts()).toEqual(['Please enter username', 'Please enter a password'])
  expect(document.activeElement).toBe(getUsernameField())
  expect(getUsernameField().getAttribute('aria-describedby')).toBe('username-error')

  await user.type(getUsernameField(), 'anna@practice{Enter}{Enter}')
  expect(getAlerts()).toEqual(['Please enter a password'])
  await user.type(getPasswordField(), 'open-sesame{Enter}')
  expect(getAlerts()).toEqual(['Invalid email address!'])
  expect(loginByEmail).not.toHaveBeenCalled()
})

it('keeps the credentials after a failure, and sends them again', async () => {
  const user = userEvent.setup()
  mockRejection(401)
  await user.type(getUsernameField(), 'anna{Enter}')
  await user.type(getPasswordField(), 'wrong{Enter}')
  await waitFor(() => expect(getAlerts()).toEqual([expect.stringContaining('Invalid username or password')]))
  expect([getUsernameField().value, getPasswordField().value]).toEqual(['anna', 'wrong'])

  mockRejection(503)
  await user.click(screen.getByRole('button', { name: 'Log In' }))
  await waitFor(() => expect(getAlerts()).toEqual(['Something went wrong. Please try again.']))
  expect(loginByEmail).toHaveBeenCalledTimes(2)

  loginByEmail.mockResolvedValue({
    ok: true,
    status: 200,
    data: { access: 'a', refresh: 'r' },
    headers: {},
  })
  await user.type(getPasswordField(), '{Enter}')
  await waitFor(() => expect(onLoginSuccess).toHaveBeenCalledOnce())
  expect(getAuthState().appSessionJwts).toEqual({ access_token: 'a', refresh_token: 'r' })
})

it('sends one attempt at a time', async () => {
  const user = userEvent.setup()
  loginByEmail.mockReturnValue(new Promise(() => {}))
  await user.type(getUsernameField(), 'anna')
  await user.type(getPasswordField(), 'open-sesame{Enter}{Enter}')
  await user.click(screen.getByRole('button', { name: 'Log In' }))
  expect(loginByEmail).toHaveBeenCalledOnce()
})

it('shows a notice in place of the form, and an empty form after it', async () => {
  const user = userEvent.setup()
  mockRejection(403, {
    code: 'password_reset_required',
    message: 'Choose a new one.',
    action_url: 'https://a.example',
  })
  await user.type(getUsernameField(), 'anna')
  await user.type(getPasswordField(), 'old{Enter}')
  const notice = await screen.findByRole('status')
  expect(notice.textContent).toBe('Choose a new one.Open support formBack to login')
  expect(document.activeElement).toBe(notice)
  await user.click(screen.getByRole('button', { name: 'Back to login' }))
  expect([getUsernameField().value, getPasswordField().value, getAlerts()]).toEqual(['', '', []])
  expect(document.activeElement).toBe(getUsernameField())
})

it('sends the values that the browser has filled in', async () => {
  loginByEmail.mockReturnValue(new Promise(() => {}))
  const fields = [getUsernameField(), getPasswordField()]
  for (const field of fields) vi.spyOn(field, 'matches').mockReturnValue(true)
  const button = screen.getByRole('button', { name: 'Log In' })
  expect(button.getAttribute('aria-disabled')).toBe('true')
  await waitFor(() => expect(button.getAttribute('aria-disabled')).toBeNull())
  // The page can read autofilled values only after the first action of the user, and gets no event for them.
  const setValue = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set
  for (const field of fields) setValue?.call(field, 'anna')
  await userEvent.click(button)
  expect(loginByEmail).toHaveBeenCalledWith({ username: 'anna', password: 'anna' })
})
