import { useTranslation } from 'react-i18next'
import { ErrorState } from '../placeholder/error-state'
import { Spinner } from '../placeholder/spinner'
import styles from './more-rows-status.module.css'

interface MoreRowsStatusProps {
  isLoading: boolean
  /** Requests more rows again. It is only set after that request has failed. */
  onRetry: (() => void) | undefined
}

/** Shows at the end of a list that more rows are loading, or that this failed. Otherwise the list would look complete. */
export function MoreRowsStatus({ isLoading, onRetry }: MoreRowsStatusProps) {
  const { t } = useTranslation()
  if (isLoading) {
    return (
      <div className={styles.loading}>
        <Spinner size="sm" />
      </div>
    )
  }
  return onRetry && <ErrorState layout="alert" title={t('common.genericError')} onRetry={onRetry} />
}
