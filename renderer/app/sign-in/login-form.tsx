/*
 * Collects the credentials and passes them on only once both fields pass their checks. Typing
 * keeps the state up to date, but submitting reads the fields themselves, because autofill can
 * bypass the state. `readFields` therefore serves both `submit` and the autofill hook, which calls
 * it as soon as the values are readable. Errors of single fields are kept here, while the failure
 * of the last attempt comes from the parent through `problem`.
 */
import { type KeyboardEvent, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { AuthAnalyticsEvent } from '@/core/analytics/authentication-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { isValidEmail } from '@/core/formats/text'
import { AppRoute } from '@/core/page/app-route'
import { VantriButton } from '@/ui/button/vantri-button'
import { Input } from '@/ui/fields/input'
import { AuthForm, FieldErrorMessage, FormErrorMessage } from '../sign-in-frame/auth-form'
import { PasswordInput } from '../sign-in-frame/password-input'
import { useHasUnreadableAutofill } from './autofill'

/**
 * The fields refer to their messages by these ids, so each must be unique on the page.
 */
const LOGIN_ERROR_ID = 'login-error'
const LOGIN_USERNAME_ERROR_ID = 'username-error'
const LOGIN_PASSWORD_ERROR_ID = 'password-error'

interface LoginFormProps {
  onSubmit: (credentials: { username: string; password: string }) => void
  /**
   * While this is true, the button is disabled and `submit` does nothing.
   */
  isPending: boolean
  /** Why the last attempt failed. */
  problem: 'rejected' | 'unavailable' | undefined
}

export function LoginForm({ onSubmit, isPending, problem }: LoginFormProps) {
  const { t } = useTranslation()
  const usernameInput = useRef<HTMLInputElement>(null)
  const passwordInput = useRef<HTMLInputElement>(null)
  const [username, setUsername] = useState('')
  const [password, setPassword] = useState('')
  const [usernameError, setUsernameError] = useState('')
  const [passwordError, setPasswordError] = useState('')

  /** Reads the values from the fields, because browsers may fill them in without an event. */
  const readFields = () => {
    const values = {
      username: usernameInput.current?.value ?? '',
      password: passwordInput.current?.value ?? '',
    }
    setUsername(values.username)
    setPassword(values.password)
    // Returned as well as stored, because the new state is only visible in the next render, and
    // `submit` needs the values at once.
    return values
  }
  // Enables the button while the browser has filled in both fields but `username` and `password`
  // are still empty here.
  const isAutofilled = useHasUnreadableAutofill([usernameInput, passwordInput], readFields)

  // Returns the error text, or an empty string if there is nothing to report. The format is
  // checked only when there is a password. With a malformed address and no password, the user is
  // told just about the password, and about the address on the next attempt.
  const validateUsername = (values: { username: string; password: string }) => {
    if (!values.username) return t('loginPrompt.enterUsername', 'Please enter username')
    if (!values.password || isValidEmail(values.username)) return ''
    return t('loginPrompt.invalidEmail', 'Invalid email address!')
  }
  const submit = () => {
    // The disabled button isn't enough, because Enter in the password field calls `submit`
    // directly. Without this check, it could send a second request during the first.
    if (isPending) return
    const values = readFields()
    const usernameError = validateUsername(values)
    const passwordError = values.password ? '' : t('loginPrompt.enterPassword', 'Please enter a password')
    // Renders the errors before the focus moves, so that screen readers read a field with its error.
    flushSync(() => {
      setUsernameError(usernameError)
      setPasswordError(passwordError)
    })
    // The focus goes to the first field with an error, so an empty form leads to the username. The
    // credentials are passed on only if neither field has one.
    if (usernameError) usernameInput.current?.focus()
    else if (passwordError) passwordInput.current?.focus()
    else onSubmit(values)
  }
  // Wraps an action as a key handler for Enter alone. `preventDefault` keeps the browser from
  // submitting the form as well: otherwise Enter in the username field would submit instead of
  // moving on, and in the password field `submit` would run twice. Shift+Enter keeps its usual
  // effect.
  const onEnter = (action: () => void) => (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.shiftKey) return
    event.preventDefault()
    action()
  }

  const usernamePlaceholder = t('loginPrompt.usernamePlaceholder', 'email / username')
  const passwordPlaceholder = t('loginPrompt.passwordPlaceholder', 'password')
  // The banner concerns both fields, so both refer to it. Without a problem there is no banner and
  // no id.
  const bannerId = problem && LOGIN_ERROR_ID
  return (
    <AuthForm onSubmit={submit}>
      {problem && (
        <FormErrorMessage id={LOGIN_ERROR_ID}>
          {problem === 'rejected'
            ? t(
                'loginPrompt.invalidCredentials',
                'Invalid username or password, please check your credentials and try again.',
              )
            : t('common.genericError', 'Something went wrong. Please try again.')}
        </FormErrorMessage>
      )}
      {usernameError && <FieldErrorMessage id={LOGIN_USERNAME_ERROR_ID}>{usernameError}</FieldErrorMessage>}
      {passwordError && <FieldErrorMessage id={LOGIN_PASSWORD_ERROR_ID}>{passwordError}</FieldErrorMessage>}
      <Input
        ref={usernameInput}
        id="username-input"
        type="email"
        name="email"
        autoComplete="username"
        label={usernamePlaceholder}
        hideLabel
        placeholder={usernamePlaceholder}
        value={username}
        error={Boolean(problem || usernameError)}
        aria-describedby={joinDescribedBy(bannerId, usernameError && LOGIN_USERNAME_ERROR_ID)}
        onChange={text => {
          setUsername(text)
          // Typing clears the message of this field only. The other field keeps its message until
          // it is edited or the form is submitted again.
          setUsernameError('')
        }}
        onKeyDown={onEnter(() => passwordInput.current?.focus())}
      />
      <PasswordInput
        ref={passwordInput}
        id="password-input"
        name="password"
        autoComplete="current-password"
        label={passwordPlaceholder}
        hideLabel
        placeholder={passwordPlaceholder}
        value={password}
        error={Boolean(problem || passwordError)}
        aria-describedby={joinDescribedBy(bannerId, passwordError && LOGIN_PASSWORD_ERROR_ID)}
        onChange={text => {
          setPassword(text)
          setPasswordError('')
        }}
        onKeyDown={onEnter(submit)}
        toggleLabel={t('loginPrompt.showPassword', 'Show password')}
      />
      <VantriButton type="submit" disabled={isPending || !(isAutofilled || (username && password))}>
        {t('loginPrompt.logIn', 'Log In')}
      </VantriButton>
      <Link
        to={AppRoute.FORGOT_PASSWORD}
        onClick={() =>
          telemetry.track(AnalyticsNamespace.AUTHENTICATION, AuthAnalyticsEvent.ForgotPasswordClicked)
        }
      >
        {t('loginPrompt.forgotPassword', 'Forgot your password?')}
      </Link>
    </AuthForm>
  )
}

/**
 * Skips ids whose message isn't shown. "login-error" with an empty string gives "login-error", and
 * with "username-error" it gives "login-error username-error". If no id is left, the result is
 * `undefined` rather than an empty string, so React leaves out the attribute.
 */
function joinDescribedBy(...ids: (string | undefined)[]): string | undefined {
  return ids.filter(Boolean).join(' ') || undefined
}
