import { useTranslation } from 'react-i18next'
import { ErrorState } from '../placeholder/error-state'
import { Spinner } from '../placeholder/spinner'
import styles from './list-footer.module.css'

interface ListFooterProps {
  isLoading: boolean
  /** More rows have not come. */
  onAskAgain: (() => void) | undefined
}

/** Below the rows: that others are on their way, or that they have not come, which must not read as the end. */
export function ListFooter({ isLoading, onAskAgain }: ListFooterProps) {
  const { t } = useTranslation()
  if (isLoading) {
    return (
      <div className={styles.loading}>
        <Spinner size="sm" />
      </div>
    )
  }
  return (
    onAskAgain && <ErrorState layout="alert" title={t('common.genericError')} t={t} onRetry={onAskAgain} />
  )
}
