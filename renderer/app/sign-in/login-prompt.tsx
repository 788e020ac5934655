import { useQueryClient } from '@tanstack/react-query'
import { setAppSessionJwts } from '@/core/session/auth-state'
import { decodeJwtUser } from '@/core/session/jwt'
import { clearStoredDataIfUserChanged } from '@/core/session/stored-user-data'
import { switchSettingsToUser } from '@/core/settings/stored-settings'
import { AuthCard, AuthCardContent } from '../sign-in-frame/auth-card'
import { ApiEnvironmentSwitch } from './api-environment-switch'
import { LoginForm } from './login-form'
import { LoginNotice } from './login-notice'
import { useLoginWithPassword } from './use-login-with-password'

interface LoginPromptProps {
  /** Called once the tokens are stored. */
  onLoginSuccess: () => void
}

export function LoginPrompt({ onLoginSuccess }: LoginPromptProps) {
  const queryClient = useQueryClient()
  const { login, clearProblem, isPending, problem } = useLoginWithPassword(({ access, refresh }) => {
    // Removes the data of another user who may have been signed in before.
    queryClient.removeQueries()
    setAppSessionJwts({ access_token: access, refresh_token: refresh })
    clearStoredDataIfUserChanged()
    const userId = decodeJwtUser(access)?.id
    if (userId !== undefined) switchSettingsToUser(String(userId))
    onLoginSuccess()
  })
  return (
    <AuthCard>
      <AuthCardContent>
        {problem?.kind === 'notice' ? (
          <LoginNotice message={problem.notice} onBackToLogin={clearProblem} />
        ) : (
          <LoginForm onSubmit={login} isPending={isPending} problem={problem?.kind} />
        )}
      </AuthCardContent>
      <ApiEnvironmentSwitch />
    </AuthCard>
  )
}
