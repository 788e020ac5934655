import { useMutation } from '@tanstack/react-query'
import { ArrowLeft } from 'lucide-react'
import { useEffect, useEffectEvent, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { AuthAnalyticsEvent } from '@/core/analytics/authentication-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { useUserPbxList } from '@/core/records/user-pbxes'
import type { PbxSummary } from '@/core/service/pbxes'
import { hasUnsavedWorkInOtherTab } from '@/core/session/unsaved-work'
import { useAuthentication } from '@/core/session/use-authentication'
import { useSessionState } from '@/core/session/use-session-state'
import { getCurrentPbxId } from '@/core/session/user-session-record'
import { isOtherTabOnCall } from '@/telephony/calls/other-tabs'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { confirmLossOfChanges } from '@/ui/dialog/confirm-loss-of-changes'
import { LoadingState } from '@/ui/placeholder/loading-state'
import { AuthCard, AuthCardContent } from '../sign-in-frame/auth-card'
import { NoPbxMessage } from './no-pbx-message'
import { PbxPicker } from './pbx-picker'
import styles from './pbx-prompt.module.css'
import { recordRecentPbx } from './recent-pbxs'

interface PbxPromptProps {
  /** Called once the session of the selected PBX is loaded. */
  onReady: () => void
  onBackButtonPressed: () => void
}

class CallInProgress extends Error {}

/** Throws during a call in another tab. All tabs switch to the selected PBX, which would end that call. */
async function assertNoCall(): Promise<void> {
  if (await isOtherTabOnCall()) throw new CallInProgress()
}

/** Lets the user select a PBX, and loads its session. */
export function PbxPrompt({ onReady, onBackButtonPressed }: PbxPromptProps) {
  const { t } = useTranslation()
  const headingId = useId()
  const { isUserLoggedIn } = useAuthentication()
  const { getUserSessionDependencies } = useSessionState()
  const { data: list, isLoading } = useUserPbxList()

  const selection = useMutation({
    mutationFn: async (pbx: PbxSummary) => {
      if (!isUserLoggedIn) throw new Error('No user is signed in.')
      const assertCanSwitch = pbx.id === getCurrentPbxId() ? undefined : assertNoCall
      await assertCanSwitch?.()
      telemetry.track(AnalyticsNamespace.AUTHENTICATION, AuthAnalyticsEvent.PbxSelected)
      recordRecentPbx(pbx)
      await getUserSessionDependencies(pbx, assertCanSwitch)
    },
    networkMode: 'always',
  })
  // `mutate` calls its own `onSuccess` only if the user hasn't left the page.
  const select = (pbx: PbxSummary) => selection.mutate(pbx, { onSuccess: onReady })
  /** Asks first if a switch to this PBX would discard the changes in another tab. */
  const confirmAndSelect = async (pbx: PbxSummary) => {
    const isSwitch = pbx.id !== getCurrentPbxId()
    if (isSwitch && (await hasUnsavedWorkInOtherTab())) confirmLossOfChanges(() => select(pbx))
    else select(pbx)
  }

  const onlyPbx = list?.count === 1 ? list.results[0] : undefined
  const selectOnly = useEffectEvent(select)
  useEffect(() => {
    if (onlyPbx && isUserLoggedIn) selectOnly(onlyPbx)
  }, [onlyPbx, isUserLoggedIn])

  const backButton = (
    <VantriButton
      variant={ButtonVariant.Default_200}
      leftNode={<ArrowLeft size={12} aria-hidden />}
      onClick={() => {
        telemetry.track(AnalyticsNamespace.AUTHENTICATION, AuthAnalyticsEvent.ExtensionBackButtonPressed)
        onBackButtonPressed()
      }}
    >
      {t('pbxPrompt.back', 'Back')}
    </VantriButton>
  )
  const renderContent = () => {
    if (selection.isPending || selection.isSuccess) {
      return <LoadingState title={t('pbxPrompt.loggingIn', 'Logging you in...')} size="lg" />
    }
    if (isLoading) return <LoadingState title={t('pbxPrompt.loadingPbxs', "Loading pbx's...")} size="lg" />
    if (list?.count === 0) {
      return (
        <>
          <NoPbxMessage />
          {backButton}
        </>
      )
    }
    return (
      <>
        <h1 id={headingId} className={styles.heading}>
          {t('pbxPrompt.selectPbx', 'Select your PBX')}
        </h1>
        <div className={styles.frame}>
          <PbxPicker listLabelledBy={headingId} onSelect={confirmAndSelect} />
        </div>
        {selection.isError && (
          <div className={styles.error} role="alert">
            {selection.error instanceof CallInProgress ? (
              <p>
                {t('callInProgressModal.message', 'Please end your current call before switching extensions')}
              </p>
            ) : (
              <>
                <p>{t('pbxPrompt.errorTitle', 'Whoops! Something went wrong.')}</p>
                <p>{t('pbxPrompt.errorMessage', 'Please try again or contact support.')}</p>
              </>
            )}
          </div>
        )}
        {backButton}
      </>
    )
  }
  return (
    <AuthCard className={styles.card}>
      <AuthCardContent>{renderContent()}</AuthCardContent>
    </AuthCard>
  )
}
