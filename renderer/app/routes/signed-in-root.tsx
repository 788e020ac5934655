// Root of the signed-in part of the app. Its script contains the code that only signed-in users need.
import '@/core/texts/all-texts'
import { useAtomValue } from 'jotai'
import { useTranslation } from 'react-i18next'
import { Navigate, useLocation, useNavigate } from 'react-router'
import { FullWindowLayout } from '@/app/start/full-window-layout'
import { AppRoute } from '@/core/page/app-route'
import { forbiddenPbxIdAtom, hasStartedLoadingSession, reloadSession } from '@/core/session/load-session'
import { getApiFamilies } from '@/core/session/use-api'
import { useAuthentication } from '@/core/session/use-authentication'
import { useSessionState } from '@/core/session/use-session-state'
import { hasSoftphoneCallAtom } from '@/telephony/calls/call-list'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { ErrorState } from '@/ui/placeholder/error-state'
import { HomePage } from '../layout/home-page'
import { StartingScreen } from '../start/starting-screen'
import { addReturnUrl } from './return-url'
import styles from './signed-in-root.module.css'
import { usePreloadPagesWhenIdle } from './use-preload-pages-when-idle'
import { useReportRateLimitErrorsOnClose } from './use-report-rate-limit-errors'

/** Renders the pages once the session of a PBX has loaded. */
export function SignedInRoot() {
  const { isReady, isLoading, pbxId } = useSessionState({ canAutoRefresh: true })
  const { isUserLoggedIn } = useAuthentication()
  usePreloadPagesWhenIdle()
  useReportRateLimitErrorsOnClose()
  const forbiddenPbxId = useAtomValue(forbiddenPbxIdAtom)
  const isOnCall = useAtomValue(hasSoftphoneCallAtom)
  const pbxSelectionPath = addReturnUrl(AppRoute.SELECT_PBX, useLocation())
  // After signing out, the page reloads. Until then it must not show data of the old session.
  if (!isUserLoggedIn) return <StartingScreen />
  // Users who have selected no PBX, or were removed from the selected one, must select another. Leaving the page would
  // end a call.
  if (pbxId === undefined || (pbxId === forbiddenPbxId && !isOnCall))
    return <Navigate to={pbxSelectionPath} replace />
  // The stored session is used while it is refetched, and if that fails.
  if (isReady) return <HomePage />
  if (isLoading || !hasStartedLoadingSession()) return <StartingScreen />
  return (
    <FailedSession
      pbxSelectionPath={pbxSelectionPath}
      onRetry={() => void reloadSession(getApiFamilies(), pbxId)}
    />
  )
}

function FailedSession({ pbxSelectionPath, onRetry }: { pbxSelectionPath: string; onRetry: () => void }) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  return (
    <FullWindowLayout>
      <ErrorState
        title={t('pbxPrompt.errorTitle')}
        description={t('pbxPrompt.errorMessage')}
        action={
          <div className={styles.actions}>
            <VantriButton onClick={onRetry}>{t('openedInDesktop.tryAgain')}</VantriButton>
            <VantriButton variant={ButtonVariant.Default_200} onClick={() => navigate(pbxSelectionPath)}>
              {t('pbxPrompt.selectPbx')}
            </VantriButton>
          </div>
        }
      />
    </FullWindowLayout>
  )
}
