import { useTranslation } from 'react-i18next'
import { ErrorState } from '@/ui/placeholder/error-state'
import { retryFromErrorNotice } from './retry-from-notice'

interface QueryErrorNoticeProps {
  query: {
    data: unknown
    isError: boolean
    errorUpdateCount: number
    refetch: () => Promise<{ isError: boolean }>
  }
}

/** Shows an error above content that is incomplete or no longer updated. */
export function QueryErrorNotice({ query }: QueryErrorNoticeProps) {
  const { t } = useTranslation()
  const { data, isError, errorUpdateCount, refetch } = query
  // Refetching a query without data resets its error. The notice stays until the refetch succeeds.
  if (!isError && (data !== undefined || errorUpdateCount === 0)) return null
  const title = t('common.genericError')
  const retry = async () => !(await refetch()).isError
  return <ErrorState layout="alert" title={title} onRetry={() => retryFromErrorNotice(retry, title)} />
}
