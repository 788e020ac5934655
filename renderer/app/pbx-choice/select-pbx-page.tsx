import { useNavigate, useSearchParams } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { ConfirmModal } from '@/ui/dialog/confirm-modal'
import { LoginLayout } from '../sign-in-frame/login-layout'
import { PbxPrompt } from './pbx-prompt'
import { getReturnPathOrHome } from './return-path'

export function SelectPbxPage() {
  const navigate = useNavigate()
  const [search] = useSearchParams()
  return (
    <LoginLayout>
      <PbxPrompt
        // Without `replace`, the Back button could return to this page during a call, and end the call.
        onReady={() => navigate(getReturnPathOrHome(search.get('returnUrl')), { replace: true })}
        onBackButtonPressed={() => navigate(AppRoute.LOGIN, { replace: true })}
      />
      <ConfirmModal />
    </LoginLayout>
  )
}
