// The signed-in part begins here: what it alone needs is loaded with this file.
import '@/core/texts/all-texts'
import { useAtomValue } from 'jotai'
import { useTranslation } from 'react-i18next'
import { Navigate, useLocation, useNavigate } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { hasLoadedSession, refusedPbxIdAtom, reloadSession } from '@/core/session/load-session'
import { getApiFamilies } from '@/core/session/use-api'
import { useAuthentication } from '@/core/session/use-authentication'
import { useSessionLoader } from '@/core/session/use-session-loader'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { ErrorState } from '@/ui/placeholder/error-state'
import { HomePage } from '../layout/home-page'
import { StartingScreen } from '../start/starting-screen'
import { WholeWindow } from '../start/whole-window'
import { leadBack } from './lead-back'
import styles from './signed-in-root.module.css'
import { useSignedInUpkeep } from './use-signed-in-upkeep'

/** Lets nobody pass to a screen before the session of a PBX is there. */
export function SignedInRoot() {
  const { isReady, isLoading, pbxId } = useSessionLoader({ canAutoRefresh: true })
  const { isUserLoggedIn } = useAuthentication()
  useSignedInUpkeep()
  const refusedPbxId = useAtomValue(refusedPbxIdAtom)
  const choice = leadBack(AppRoute.SELECT_PBX, useLocation())
  // Signed out: the page is about to load anew, and nothing may be shown of a session that is gone.
  if (!isUserLoggedIn) return <StartingScreen />
  // Nor may anybody see more of a PBX that they were taken off.
  if (pbxId === undefined || pbxId === refusedPbxId) return <Navigate to={choice} replace />
  // A kept session serves while it is loaded anew, and when that fails.
  if (isReady) return <HomePage />
  if (isLoading || !hasLoadedSession()) return <StartingScreen />
  return <FailedSession choice={choice} onRetry={() => void reloadSession(getApiFamilies(), pbxId)} />
}

function FailedSession({ choice, onRetry }: { choice: string; onRetry: () => void }) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  return (
    <WholeWindow>
      <ErrorState
        title={t('pbxPrompt.errorTitle')}
        description={t('pbxPrompt.errorMessage')}
        action={
          <div className={styles.actions}>
            <VantriButton onClick={onRetry}>{t('openedInDesktop.tryAgain')}</VantriButton>
            <VantriButton variant={ButtonVariant.Default_200} onClick={() => navigate(choice)}>
              {t('pbxPrompt.selectPbx')}
            </VantriButton>
          </div>
        }
      />
    </WholeWindow>
  )
}
