import { useAtomValue } from 'jotai'
import { CloudOff, MicOff } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { deployment } from '@/core/platform/deployment'
import { getBrowserFamily } from '@/core/platform/user-agent'
import { SipAuthenticationError } from '@/telephony/sip/sip-authentication-error'
import { sipRegistrationErrorAtom } from '@/telephony/sip/sip-state'
import { VantriButton } from '@/ui/button/vantri-button'
import { ErrorState } from '@/ui/placeholder/error-state'
import styles from './call-error-view.module.css'

interface CallErrorViewProps {
  isMicPermissionDenied: boolean
  isConnected: boolean
  /** Reconnects immediately. The phone also retries automatically. */
  onRetryClick: () => void
}

/** Explains why calls are impossible: no access to the microphone, or no connection. */
export function CallErrorView({ isMicPermissionDenied, isConnected, onRetryClick }: CallErrorViewProps) {
  if (!isMicPermissionDenied && isConnected) return null
  return (
    <div className={styles.view}>
      {isMicPermissionDenied ? <MicrophoneError /> : <ConnectionError onRetryClick={onRetryClick} />}
    </div>
  )
}

function MicrophoneError() {
  const { t } = useTranslation()
  return (
    <ErrorState
      icon={<MicOff strokeWidth={1} aria-hidden />}
      title={t('webPhone.callError.microphoneDisabled')}
      description={
        <>
          {t('webPhone.callError.microphoneEnableText')}{' '}
          <a
            href={deployment.links.microphoneHelp[getBrowserFamily()]}
            target="_blank"
            rel="noopener noreferrer"
          >
            {t('webPhone.callError.seeHereForHelp')}
          </a>
        </>
      }
    />
  )
}

function ConnectionError({ onRetryClick }: Pick<CallErrorViewProps, 'onRetryClick'>) {
  const { t } = useTranslation()
  const isRejected = useAtomValue(sipRegistrationErrorAtom) instanceof SipAuthenticationError
  const retry = () => {
    telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.RestartSipClientErrorClick)
    onRetryClick()
  }
  return (
    <ErrorState
      icon={<CloudOff strokeWidth={1} aria-hidden />}
      title={t('webPhone.callError.youAreDisconnected')}
      description={t(`webPhone.callError.${isRejected ? 'signInRefused' : 'connectionInterrupted'}`)}
      action={<VantriButton onClick={retry}>{t('webPhone.callError.reconnect')}</VantriButton>}
    />
  )
}
