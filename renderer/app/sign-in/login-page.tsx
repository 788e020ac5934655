import { useEffect, useEffectEvent } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import { AuthEventType } from '@/core/events/auth-events'
import { EmitterService } from '@/core/events/event-bus'
import { AppRoute } from '@/core/page/app-route'
import { getReturnPathOrHome } from '../pbx-choice/return-path'
import { LoginLayout } from '../sign-in-frame/login-layout'
import { LoginPrompt } from './login-prompt'
import { PasswordResetSuccessToast } from './password-reset-success-toast'

export function LoginPage() {
  const navigate = useNavigate()
  const [search] = useSearchParams()
  const openPbxSelection = () => {
    const returnUrl = search.get('returnUrl')
    const address = AppRoute.SELECT_PBX + (returnUrl ? `?returnUrl=${encodeURIComponent(returnUrl)}` : '')
    navigate(address, { replace: true })
  }
  const openReturnPage = useEffectEvent(() =>
    navigate(getReturnPathOrHome(search.get('returnUrl')), { replace: true }),
  )
  useEffect(
    () =>
      EmitterService.subscribe({
        eventType: AuthEventType.USER_AUTH_DATA_UPDATED,
        callback: ({ isFromOtherWindow }) => isFromOtherWindow && openReturnPage(),
      }),
    [],
  )
  return (
    <LoginLayout>
      <PasswordResetSuccessToast />
      <LoginPrompt onLoginSuccess={openPbxSelection} />
    </LoginLayout>
  )
}
