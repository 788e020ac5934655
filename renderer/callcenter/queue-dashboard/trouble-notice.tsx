/*
 * Tells the user that polling a queue has failed and offers a button to ask again. Whether
 * `trouble` has an `askAgainAt` decides the form: with it the notice is orange and counts down to
 * the next attempt, without it the notice is red and says that the problem persists. The button is
 * there in both cases.
 */
import { useIsFetching } from '@tanstack/react-query'
import { CircleAlert, RotateCw } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { isGone } from '@/core/cache/failures'
import { isApiFailure } from '@/core/http/take-answer'
import { useElapsedSeconds } from '@/core/page/elapsed-time'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { askAgain } from '../frame/ask-again'
import { ASK_AGAIN_MS, type Trouble } from './polling'
import styles from './trouble-notice.module.css'

interface TroubleNoticeProps {
  trouble: Trouble
  /** What is being asked for. */
  queryKey: unknown[]
  /** Resolves to whether there were answers. */
  ask: () => Promise<boolean>
}

export function TroubleNotice({ trouble, queryKey, ask }: TroubleNoticeProps) {
  const { t } = useTranslation()
  // Counts any running fetch whose key begins with `queryKey`, so the button also shows as loading
  // during a fetch that it didn't start.
  const isAsking = useIsFetching({ queryKey }) > 0
  const { error, askAgainAt } = trouble
  const message = t(`queueDashboard.error.${nameProblem(error)}`)
  return (
    <div className={styles.notice} data-color-palette={askAgainAt ? 'orange' : 'red'}>
      <CircleAlert size={24} aria-hidden />
      <div role="alert">
        <p className={styles.message}>{message}</p>
        {!askAgainAt && <p>{t('queueDashboard.errorDisplay.persistentMessage')}</p>}
      </div>
      {askAgainAt && <Countdown until={askAgainAt} />}
      <VantriButton
        variant={ButtonVariant.Default_200}
        size="sm"
        leftIcon={RotateCw}
        isLoading={isAsking}
        onClick={() => askAgain(ask, message)}
      >
        {t(`queueDashboard.errorDisplay.${isAsking ? 'retryingButton' : 'retryNow'}`)}
      </VantriButton>
    </div>
  )
}

function Countdown({ until }: { until: number }) {
  const { t } = useTranslation()
  // Goes back from the end to the start of the wait, because the hook counts upwards. If the wait
  // were 30 seconds and 12 had passed, the count would be 18. At 0 the text disappears.
  const elapsed = useElapsedSeconds(new Date(until - ASK_AGAIN_MS))
  const count = Math.ceil(ASK_AGAIN_MS / 1000 - elapsed)
  return count > 0 && <p>{t('queueDashboard.errorDisplay.retrying', { count })}</p>
}

/**
 * Returns the last part of a translation key, so each result needs a text under
 * `queueDashboard.error`.
 */
function nameProblem(error: unknown): 'timeout' | 'network' | 'server' | 'notFound' | 'generic' {
  // Has to come first, as nothing below returns "notFound".
  if (isGone(error)) return 'notFound'
  if (!isApiFailure(error)) return 'generic'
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
