import { useNavigate, useSearchParams } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { LoginLayout } from '../sign-in-frame/login-layout'
import { LoginPrompt } from './login-prompt'
import { PasswordResetToast } from './password-reset-toast'

export function LoginPage() {
  const navigate = useNavigate()
  const [search] = useSearchParams()
  const choosePbx = () => {
    const returnUrl = search.get('returnUrl')
    navigate(AppRoute.SELECT_PBX + (returnUrl ? `?returnUrl=${encodeURIComponent(returnUrl)}` : ''))
  }
  return (
    <LoginLayout>
      <PasswordResetToast />
      <LoginPrompt onLoginSuccess={choosePbx} />
    </LoginLayout>
  )
}
