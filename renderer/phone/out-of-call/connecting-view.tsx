/*
 * Shows a spinner while the phone connects and, after five seconds, an error with a button to
 * retry. `isLate` switches between the two, and resetting it starts the next waiting period. The
 * view doesn't detect a connection itself, so its parent has to replace it.
 */
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { VantriButton } from '@/ui/button/vantri-button'
import { Spinner } from '@/ui/placeholder/spinner'
import styles from './connecting-view.module.css'
import { PhoneNumberInput } from './phone-number-input'

const CONNECTING_MS = 5000

/** Shown until the phone is registered with the PBX. */
export function ConnectingView({ onRetryClick }: { onRetryClick: () => void }) {
  const { t } = useTranslation()
  const [isLate, setIsLate] = useState(false)
  // Depends on `isLate`, so a retry, which sets it back to false, starts a new timer of 5000 ms.
  useEffect(() => {
    if (isLate) return
    const timer = setTimeout(() => setIsLate(true), CONNECTING_MS)
    // Cancels the pending error when the view disappears before the time is up.
    return () => clearTimeout(timer)
  }, [isLate])
  const retry = () => {
    telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.RestartSipClientInitClick)
    onRetryClick()
    // Brings back the spinner without waiting for the outcome of `onRetryClick`.
    setIsLate(false)
  }
  return (
    <div className={styles.view}>
      <PhoneNumberInput disabled />
      <div className={styles.state} role="status">
        {isLate ? (
          <>
            <p>{t('webPhone.callError.connectionFailed')}</p>
            <VantriButton onClick={retry}>{t('webPhone.callError.retry')}</VantriButton>
          </>
        ) : (
          <>
            <Spinner size="lg" />
            <p>{t('webPhone.callError.connecting')}</p>
          </>
        )}
      </div>
    </div>
  )
}
