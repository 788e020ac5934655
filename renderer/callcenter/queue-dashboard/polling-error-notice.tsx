/*
 * Tells the user that polling fails and offers a button to repeat the requests at once. The state
 * comes from `usePollingError`. With a next request the notice is orange and counts down to it;
 * without one it is red and says that the problem persists. During a fetch the countdown gives way
 * to the loading button.
 */
import { CircleAlert, RotateCw } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { isNotFoundError } from '@/core/cache/failures'
import { isFailedApiResponse } from '@/core/http/unwrap-response'
import { useElapsedSeconds } from '@/core/page/elapsed-time'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { retryFromErrorNotice } from '../frame/retry-from-notice'
import type { PollingErrorState } from './polling'
import styles from './polling-error-notice.module.css'

interface PollingErrorNoticeProps {
  pollingError: PollingErrorState
  /** Resolves to whether all requests succeeded. */
  refetch: () => Promise<boolean>
}

export function PollingErrorNotice({ pollingError, refetch }: PollingErrorNoticeProps) {
  const { t } = useTranslation()
  const { error, isFetching, nextRequest } = pollingError
  const message = t(`queueDashboard.error.${classifyError(error)}`)
  // The countdown stands outside the `alert` element, so that its ticking isn't announced each
  // second.
  return (
    <div className={styles.notice} data-color-palette={nextRequest ? 'orange' : 'red'}>
      <CircleAlert size={24} aria-hidden />
      <div role="alert">
        <p className={styles.message}>{message}</p>
        {!nextRequest && <p>{t('queueDashboard.errorDisplay.persistentMessage')}</p>}
      </div>
      {nextRequest && !isFetching && <Countdown {...nextRequest} />}
      <VantriButton
        variant={ButtonVariant.Default_200}
        size="sm"
        leftIcon={RotateCw}
        isLoading={isFetching}
        onClick={() => retryFromErrorNotice(refetch, message)}
      >
        {t(`queueDashboard.errorDisplay.${isFetching ? 'retryingButton' : 'retryNow'}`)}
      </VantriButton>
    </div>
  )
}

function Countdown({ failedAt, delayMs }: NonNullable<PollingErrorState['nextRequest']>) {
  const { t } = useTranslation()
  const elapsed = useElapsedSeconds(failedAt)
  // Seconds left, rounded up: a delay of 15000 ms with 3 seconds elapsed gives 12. At 0 or below
  // nothing is shown, so an overdue request never displays a negative number.
  const count = Math.ceil(delayMs / 1000 - elapsed)
  return count > 0 && <p>{t('queueDashboard.errorDisplay.retrying', { count })}</p>
}

/**
 * The result is the last part of a translation key, so each value needs a text under
 * `queueDashboard.error`.
 */
function classifyError(error: unknown): 'timeout' | 'network' | 'server' | 'notFound' | 'generic' {
  // Must come first, as the switch has no case for it and would end in "generic".
  if (isNotFoundError(error)) return 'notFound'
  if (!isFailedApiResponse(error)) return 'generic'
  switch (error.problem) {
    case 'TIMEOUT_ERROR':
      return 'timeout'
    case 'NETWORK_ERROR':
    case 'CONNECTION_ERROR':
      return 'network'
    case 'SERVER_ERROR':
      return 'server'
    default:
      return 'generic'
  }
}
