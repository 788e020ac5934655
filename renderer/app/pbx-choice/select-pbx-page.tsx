import { useNavigate, useSearchParams } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { LoginLayout } from '../sign-in-frame/login-layout'
import { PbxPrompt } from './pbx-prompt'
import { findReturnPath } from './return-path'

export function SelectPbxPage() {
  const navigate = useNavigate()
  const [search] = useSearchParams()
  return (
    <LoginLayout>
      <PbxPrompt
        // The browser's Back button would lead here from a call, and end it.
        onReady={() => navigate(findReturnPath(search.get('returnUrl')), { replace: true })}
        onBackButtonPressed={() => navigate(AppRoute.LOGIN, { replace: true })}
      />
    </LoginLayout>
  )
}
