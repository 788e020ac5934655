import { getDefaultStore } from 'jotai'
import { useEffect, useEffectEvent, useState } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import { AuthEventType } from '@/core/events/auth-events'
import { EmitterService } from '@/core/events/event-bus'
import { AppRoute } from '@/core/page/app-route'
import { getAuthState } from '@/core/session/auth-state'
import { decodeJwtUser } from '@/core/session/jwt'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { getReturnPathOrHome } from '../pbx-choice/return-path'
import { LoginLayout } from '../sign-in-frame/login-layout'
import { LoginPrompt } from './login-prompt'
import { PasswordResetSuccessToast } from './password-reset-success-toast'

export function LoginPage() {
  const navigate = useNavigate()
  const [search] = useSearchParams()
  const [previousUserId] = useState(() => getDefaultStore().get(userSessionDataAtom).sessionUser?.id)
  const getReturnUrl = () => {
    const returnUrl = search.get('returnUrl')
    const userId = decodeJwtUser(getAuthState().appSessionJwts?.access_token)?.id
    const hasUserChanged = previousUserId !== undefined && previousUserId !== userId
    // The new user must not see what the previous user has searched for.
    return hasUserChanged ? returnUrl?.replace(/[?#].*/s, '') : returnUrl
  }
  const openPbxSelection = () => {
    const returnUrl = getReturnUrl()
    const address = AppRoute.SELECT_PBX + (returnUrl ? `?returnUrl=${encodeURIComponent(returnUrl)}` : '')
    navigate(address, { replace: true })
  }
  const openReturnPage = useEffectEvent(() =>
    navigate(getReturnPathOrHome(getReturnUrl()), { replace: true }),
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
